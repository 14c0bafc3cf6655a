#include "data/SystemTables.h"

namespace norv::data {

namespace {

constexpr auto Ordinary = PlayVariableData::Ordinary;
constexpr auto Driven = PlayVariableData::ExternallyDriven;

// The order counts: lists are saved and searched by name in it. "X" is the position, not the scaling further down.

const SystemSwitch objectSwitches[] = {
    {1, "Invincible", false, true, false,
     "このオブジェクトを無敵状態にします。基本設定のダメージを受けた際の無敵時間の設定が反映されます。"},
    {2, "Free move", false, true, false, "このオブジェクトが壁判定を無視して移動できるようになります。"},
    {3, "Lock target", false, true, true, "このオブジェクトが他のオブジェクトからロックされている時にONになります。"},
    {4, "Portal touched", false, true, true, "このオブジェクトがポータルに触れている時にONになります。"},
    {5, "Critical damaged", false, true, false, "このオブジェクトがクリティカルダメージを受けた時にONになります。"},
    {6, "Disabled", false, true, false, "このオブジェクトが無効時にONになります。"},
    {7, "Slip on slopes", false, true, false, "移動とジャンプの「坂で滑る」の✔を切替える"},
    {8, "Affect other physics", false, true, false, "他の物理演算オブジェクトに影響を与える。"},
    {9, "Affected by other physics", false, true, false, "他の物理演算オブジェクトから影響を受ける。"},
    {10, "Follow connected physics", false, true, false, "接続されている物理オブジェクトの動作を優先。"},
    {11, "Display Afterimage", false, true, false, "残像を表示。"},
};

const SystemVariable objectVariables[] = {
    {1, "Object ID", 0, true, Ordinary, true, "オブジェクトIDが格納されます。ユーザによる変更は不可能です。"},
    {2, "HP", 0, true, Ordinary, false, "基本設定の体力の値が代入されます。"},
    {3, "Max HP", 0, true, Ordinary, false, "基本設定の最大体力の値が代入されます。"},
    {4, "Minimum attack", 0, true, Ordinary, false, "基本設定の最小攻撃力の値が代入されます。"},
    {5, "Maximum attack", 0, true, Ordinary, false, "基本設定の最大攻撃力の値が代入されます。"},
    {15, "Critical ratio(%)", 0, true, Ordinary, false, "基本設定のクリティカル倍率の値が代入されます。"},
    {16, "Critical incidence(%)", 0, true, Ordinary, false, "基本設定のクリティカル発生率の値が代入されます。"},
    {6, "Damage ratio", 0, true, Ordinary, false, "基本設定の被ダメージ率の値が代入されます。"},
    {36, "Amount of Variation used to calculate damage spread", 0, true, Ordinary, false,
     "基本設定の変動値の値が代入されます。"},
    {7, "Attack attribute", 0, true, Ordinary, false, "このオブジェクトに設定されている攻撃属性の値が代入されます。"},
    {8, "Area attribute", -1, true, Ordinary, false, "このオブジェクトがいるエリアの値が代入されます。"},
    {9, "X", 0, true, Driven, false, "毎フレームこのオブジェクトのシーンに対するX座標位置が代入されます。"},
    {10, "Y", 0, true, Driven, false, "毎フレームこのオブジェクトのシーンに対するY座標位置が代入されます。"},
    {37, "Display Direction", 0, true, Driven, false, "オブジェクトの表示方向が0～359の数値で代入されます。"},
    {38, "Parent Object Instance ID", -1, true, Ordinary, true,
     "このオブジェクトの親オブジェクトのインスタンスIDが自動で格納されます。"},
    {32, "X", 100, true, Driven, false, "オブジェクトのX方向の拡縮を格納(%)"},
    {33, "Y", 100, true, Driven, false, "オブジェクトのY方向の拡縮を格納(%)"},
    {11, "Velocity X", 0, true, Ordinary, false, "毎フレームこのオブジェクトのX方向移動量が代入されます。"},
    {12, "Velocity Y", 0, true, Ordinary, false, "毎フレームこのオブジェクトのY方向移動量が代入されます。"},
    {23, "Horizontal move", 0, true, Ordinary, false, "移動とジャンプの「左右の移動量」の数値を代入・変更可能。"},
    {24, "Vertical move", 0, true, Ordinary, false, "移動とジャンプの「上下の移動量」の数値を代入・変更可能。"},
    {25, "Horizontal accel", 0, true, Ordinary, false, "移動とジャンプの「左右の加速量」の数値を代入・変更可能。"},
    {26, "Vertical accel", 0, true, Ordinary, false, "移動とジャンプの「上下の加速量」の数値を代入・変更可能。"},
    {27, "Horizontal max move", 0, true, Ordinary, false,
     "移動とジャンプの「左右の最大移動量」の数値を代入・変更可能。"},
    {28, "Vertical max move", 0, true, Ordinary, false, "移動とジャンプの「上下の最大移動量」の数値を代入・変更可能。"},
    {29, "Horizontal decel", 0, true, Ordinary, false, "移動とジャンプの「左右の減速量」の数値を代入・変更可能。"},
    {30, "Vertical decel", 0, true, Ordinary, false, "移動とジャンプの「上下の減速量」の数値を代入・変更可能。"},
    {13, "Player ID", 0, true, Ordinary, false,
     "プレイヤーが操作するオブジェクトの場合、ゲーム中に操作しているプレイヤーの値(1～4まで)が代入されます。"},
    {14, "Damage value", 0, true, Ordinary, false, "このオブジェクトが受けた被ダメージ値が代入されます。"},
    {17, "Invincible duration", 0, true, Ordinary, false, "基本設定の被ダメージ時の無敵時間の値が代入されます。"},
    {18, "Fixed animation frame", -1, true, Ordinary, false,
     "この変数に代入されている値で、アニメの表示フレームを固定します。(-1で通常再生)"},
    {19, "Instance ID", 0, true, Ordinary, true,
     "このオブジェクトがシーンに配置された際のインスタンスIDが格納されます。"},
    {20, "Instance count", 0, true, Ordinary, true, "シーンに配置された同インスタンスの数が格納されます。"},
    {21, "Single instance ID", 0, true, Ordinary, false,
     "スイッチ・変数参照時、単体を指定する際に使用。単体として指定されている同オブジェクトのインスタンスのインスタンスI"
     "Dが格納される。"},
    {22, "Controller ID", -1, false, Driven, false,
     "このオブジェクトのインスタンスを操作するコントローラーIDが代入される。"},
    {31, "Duration to take over acceleration move speed", 0.2, true, Ordinary, false,
     "アクション切り替え時に加速移動速度を引き継ぐ時間。"},
    {34, "Display priority", 0, true, Ordinary, false, "値が大きいほどレイヤー内で手前に表示されます。"},
    {35, "Initial jump speed", 0, true, Ordinary, false, "このオブジェクトのジャンプの初速。"},
};

const SystemSwitch projectSwitches[] = {
    {1, "Init", false, false, false,
     "ゲームプレイ時に、このプロジェクトで使用されている変数、スイッチを初期化することができます。"},
    {6, "Save file", false, false, false, "指定されたファイルスロットにデータをセーブします。"},
    {7, "Load file", false, false, false, "指定されたファイルスロットからデータをロードします。"},
    {8, "Copy file", false, false, false,
     "指定されたファイルスロットのデータを、コピー先ファイルスロットへコピーします。"},
    {9, "Delete file", false, false, false, "指定されたファイルスロットのデータを削除します。"},
    {10, "Initial camera", true, true, false, "シーンの初期カメラを有効にするためのスイッチ。デフォルトはON。"},
    {11, "Loading scene", true, true, false, "プロジェクト設定で指定したロード画面を表示・非表示を切り替える。"},
    {12, "Quit the game", false, false, false, "このスイッチをONにするとゲームを終了します。"},
    {13, "File Exists", false, false, true,
     "指定されたファイルスロットにデータがある場合は自動でONになります。”ファイルをセーブ”や”ファイルスロットの切替え”"
     "、”ファイルを削除”などにより自動で更新されます。"},
};

const SystemVariable projectVariables[] = {
    {6, "Player count", 0, true, Ordinary, true, "ゲームプレイ時にプレイ人数が代入されます。"},
    {7, "1P character", -1, true, Ordinary, false, "1PキャラクターのオブジェクトIDが代入されます。"},
    {8, "2P character", -1, true, Ordinary, false, "2PキャラクターのオブジェクトIDが代入されます。"},
    {9, "3P character", -1, true, Ordinary, false, "3PキャラクターのオブジェクトIDが代入されます。"},
    {10, "4P character", -1, true, Ordinary, false, "4PキャラクターのオブジェクトIDが代入されます。"},
    {14, "1P instance", -1, false, Ordinary, false, "1PキャラクターのインスタンスIDが代入されます。"},
    {15, "2P instance", -1, false, Ordinary, false, "2PキャラクターのインスタンスIDが代入されます。"},
    {16, "3P instance", -1, false, Ordinary, false, "3PキャラクターのインスタンスIDが代入されます。"},
    {17, "4P instance", -1, false, Ordinary, false, "4PキャラクターのインスタンスIDが代入されます。"},
    {18, "1P controller", -1, false, Driven, false, "1PキャラクターのコントローラーIDが代入されます。"},
    {19, "2P controller", -1, false, Driven, false, "2PキャラクターのコントローラーIDが代入されます。"},
    {20, "3P controller", -1, false, Driven, false, "3PキャラクターのコントローラーIDが代入されます。"},
    {21, "4P controller", -1, false, Driven, false, "4PキャラクターのコントローラーIDが代入されます。"},
    {11, "Portal move start time", 0, true, Ordinary, false, "ポータル移動開始時間の初期値になります。"},
    {12, "File slot", 0, true, Ordinary, false,
     "ゲームデータをセーブ、ロード、削除する際のファイルスロットを設定できます。"},
    {13, "Copy destination file slot", 0, true, Ordinary, false,
     "ゲームデータをコピーする際のコピー先のファイルスロットを設定できます。"},
    {22, "Mouse X", -1, true, Ordinary, false,
     "プレイヤーのゲーム画面上にマウスがある場合0以上の値が代入される。-1で画面外"},
    {23, "Mouse Y", -1, true, Ordinary, false,
     "プレイヤーのゲーム画面上にマウスがある場合0以上の値が代入される。-1で画面外"},
    {24, "BGM Volume Adjust", 100, true, Ordinary, false,
     "ゲームプレイ中に変数を変更することでBGMの音量の調整ができます。"},
    {25, "SE Volume Adjust", 100, true, Ordinary, false,
     "ゲームプレイ中に変数を変更することでSEの音量の調整ができます。"},
    {26, "Voice Volume Adjust", 100, true, Ordinary, false,
     "ゲームプレイ中に変数を変更することで音声の音量の調整ができます。"},
};

} // namespace

std::span<const SystemSwitch> objectSystemSwitches() { return objectSwitches; }
std::span<const SystemVariable> objectSystemVariables() { return objectVariables; }
std::span<const SystemSwitch> projectSystemSwitches() { return projectSwitches; }
std::span<const SystemVariable> projectSystemVariables() { return projectVariables; }

} // namespace norv::data
