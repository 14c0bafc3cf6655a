// Run before the player builds its part of `Norv`.
//
// The player makes a function of every expression that an author has written, and files it in one of the tables below
// under the numbers that name its place, such as '-1,12,0,3,7'. The functions exec... find it there and call it.
// Where there is none, the expression did not compile. That was told at the start, so the call ends without a word, as
// whatever throws undefined does.
var Norv = {
    scriptFunctions: (function () {
        'use strict';

        function end() {
            throw undefined;
        }

        function find(table, ...numbers) {
            return table[numbers.join(',')] ?? end;
        }

        // Placed objects may have commands of their own.
        function findCommand(table, sceneId, objectId, instanceId, ...place) {
            const own = sceneId >= 0 && table[[sceneId, instanceId, ...place].join(',')];
            return own || find(table, -1, objectId, ...place);
        }

        function execCommand(table) {
            return function (sceneId, objectId, instanceId, isCommonAction, actionId, commandId) {
                return findCommand(table, sceneId, objectId, instanceId, isCommonAction, actionId, commandId)(
                    objectId, instanceId, actionId, commandId, isCommonAction, sceneId);
            };
        }

        function exec(table) {
            return (...numbers) => find(table, ...numbers)(...numbers);
        }

        const functions = {
            objectDamaged: {},
            objectActionCommandSwitchVariableChange: {},
            objectActionCommandScriptEvaluate: {},
            objectLinkConditionScript: {},
            sceneCourseSwitchVariableChange: {},
            tilesetTileGimmickSwitchVariableChange: {},
            transitionLinkPostMoveSwitchVariableChange: {},
            portalPreMoveSwitchVariableChange: {},
            portalPostMoveSwitchVariableChange: {},

            execObjectLinkConditionScript(objectId, instanceId, linkId, conditionId, commonActionLinkIndex) {
                return find(functions.objectLinkConditionScript, objectId, commonActionLinkIndex, linkId, conditionId)(
                    objectId, instanceId, linkId, conditionId, commonActionLinkIndex);
            },
        };
        functions.execObjectDamaged = exec(functions.objectDamaged);
        functions.execObjectActionCommandSwitchVariableChange =
            execCommand(functions.objectActionCommandSwitchVariableChange);
        functions.execObjectActionCommandScriptEvaluate = execCommand(functions.objectActionCommandScriptEvaluate);
        functions.execSceneCourseSwitchVariableChange = exec(functions.sceneCourseSwitchVariableChange);
        functions.execTilesetTileGimmickSwitchVariableChange = exec(functions.tilesetTileGimmickSwitchVariableChange);
        functions.execTransitionLinkPostMoveSwitchVariableChange =
            exec(functions.transitionLinkPostMoveSwitchVariableChange);
        functions.execPortalPreMoveSwitchVariableChange = exec(functions.portalPreMoveSwitchVariableChange);
        functions.execPortalPostMoveSwitchVariableChange = exec(functions.portalPostMoveSwitchVariableChange);
        return functions;
    })(),
};
