#pragma once

// The ids of the switches and variables that every project has.
namespace norv::data {

enum EnumObjectSystemSwitch : int {
    ObjectSwitchInvincible = 1,
    ObjectSwitchFreeMove = 2,
    ObjectSwitchLockTarget = 3,
    ObjectSwitchPortalTouched = 4,
    ObjectSwitchCriticalDamaged = 5,
    ObjectSwitchDisabled = 6,
    ObjectSwitchSlipOnSlopes = 7,
    ObjectSwitchAffectOtherPhysics = 8,
    ObjectSwitchAffectedByOtherPhysics = 9,
    ObjectSwitchFollowConnectedPhysics = 10,
    ObjectSwitchDisplayAfterimage = 11,
};

enum EnumObjectSystemVariable : int {
    ObjectVariableObjectId = 1,
    ObjectVariableHp = 2,
    ObjectVariableMaxHp = 3,
    ObjectVariableMinAttack = 4,
    ObjectVariableMaxAttack = 5,
    ObjectVariableDamageRatio = 6,
    ObjectVariableAttackAttribute = 7,
    ObjectVariableAreaAttribute = 8,
    ObjectVariableX = 9,
    ObjectVariableY = 10,
    ObjectVariableVelocityX = 11,
    ObjectVariableVelocityY = 12,
    ObjectVariablePlayerId = 13,
    ObjectVariableDamageValue = 14,
    ObjectVariableCriticalRatio = 15,
    ObjectVariableCriticalIncidence = 16,
    ObjectVariableInvincibleDuration = 17,
    ObjectVariableFixedAnimationFrame = 18,
    ObjectVariableInstanceId = 19,
    ObjectVariableInstanceCount = 20,    // shared by all instances of a definition
    ObjectVariableSingleInstanceId = 21, // shared by all instances of a definition
    ObjectVariableControllerId = 22,
    ObjectVariableHorizontalMove = 23,
    ObjectVariableVerticalMove = 24,
    ObjectVariableHorizontalAccel = 25,
    ObjectVariableVerticalAccel = 26,
    ObjectVariableHorizontalMaxMove = 27,
    ObjectVariableVerticalMaxMove = 28,
    ObjectVariableHorizontalDecel = 29,
    ObjectVariableVerticalDecel = 30,
    ObjectVariableAccelTakeoverDuration = 31,
    ObjectVariableScalingX = 32, // percent
    ObjectVariableScalingY = 33,
    ObjectVariableDisplayPriority = 34,
    ObjectVariableJumpInitialSpeed = 35,
    ObjectVariableDamageVariation = 36,
    ObjectVariableDisplayDirection = 37, // degrees
    ObjectVariableParentInstanceId = 38,
};

enum EnumProjectSystemSwitch : int {
    ProjectSwitchInit = 1,
    ProjectSwitchSaveFile = 6,
    ProjectSwitchLoadFile = 7,
    ProjectSwitchCopyFile = 8,
    ProjectSwitchDeleteFile = 9,
    ProjectSwitchInitialCamera = 10,
    ProjectSwitchLoadingScene = 11,
    ProjectSwitchQuitGame = 12,
    ProjectSwitchFileExists = 13,
};

enum EnumProjectSystemVariable : int {
    ProjectVariablePlayerCount = 6,
    ProjectVariableCharacter1 = 7, // to 10 for player 4
    ProjectVariablePortalMoveStartTime = 11,
    ProjectVariableFileSlot = 12,
    ProjectVariableCopyFileSlot = 13,
    ProjectVariableInstance1 = 14,   // to 17
    ProjectVariableController1 = 18, // to 21
    ProjectVariableController4 = 21,
    ProjectVariableMouseX = 22,
    ProjectVariableMouseY = 23,
    ProjectVariableBgmVolume = 24, // percent
    ProjectVariableSeVolume = 25,
    ProjectVariableVoiceVolume = 26,
};

} // namespace norv::data
