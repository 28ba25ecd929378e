/*
 * Defines the actions as one family of records under BaseActionTemplate, told apart by their Kind
 * numbers. Most only carry the parameters of one step, such as a dialog, a flag or a wait.
 * ShowTutorialPopupAction and ConditionalAction also hold lists of further actions, so actions can
 * form a tree. A new action needs a Kind number that no other member of the family has.
 */
namespace Kestrine.Model.Tutorials;

/// <summary>
/// Auto is the zero value, so a popup that sets no arrowDirection has Auto.
/// </summary>
public enum FtueBubbleArrowDirection : byte { Auto, Up, Down }

/// <summary>An action that a tutorial or a button triggers.</summary>
[Family]
public partial class BaseActionTemplate : TesselItem;

[Kind(2)]
public partial class GoToRhythmGameAction : BaseActionTemplate
{
    /// <summary>
    /// Refers to a beatmap rather than a song, so it settles the chart too; the song itself is
    /// reached through the beatmap's Song.
    /// </summary>
    [F(1)] public partial BeatmapTemplate? song { get; set; }
}

[Kind(3)]
public partial class ShowDialogAction : BaseActionTemplate
{
    [F(1)] public partial VantorAsset? Dialog { get; set; }
}

[Kind(4)]
public partial class SetFtueFlagAction : BaseActionTemplate
{
    [F(1)] public partial FtueFlag? Flag { get; set; }
    /// <summary>The flag's new value.</summary>
    [F(2)] public bool Value;
}

[Kind(5)]
public partial class ShowTutorialPopupAction : BaseActionTemplate
{
    [F(1)] public partial VantorAsset? prefab { get; set; }
    [F(2)] public partial Translation? text { get; set; }
    /// <summary>The tag of the UI element that the popup points at, if there is no pointToTriggerable.</summary>
    [F(3)] public string pointToUiElement;
    [F(4)] public bool tapAnywhereToClose;
    [F(5)] public int panelWidthOverride;
    /// <summary>Moves the popup sideways from the element that it points at.</summary>
    [F(6)] public int panelOffsetX;
    [F(7)] public int panelOffsetY;
    [F(9)] public FtueBubbleArrowDirection arrowDirection;
    /// <summary>The actions that run after the player has closed the popup.</summary>
    [F(10)] public BaseActionTemplate[] onDismissAction;
    [F(11)] public partial FtueTriggerableTemplate? pointToTriggerable { get; set; }
    [F(12)] public bool continueWithoutWaiting;
    [F(13)] public bool blockPopupBubbleClose;
}

[Kind(6)]
public partial class ModifyFtueCounterAction : BaseActionTemplate
{
    [F(1)] public partial FtueCounter? Counter { get; set; }
    /// <summary>
    /// Signed, so a negative number lowers the counter.
    /// </summary>
    [F(2)] public int ValueDelta;
    [F(3)] public bool ResetToZero;
    /// <summary>
    /// Unlike ResetToZero, this keeps the delta: with the counter at 5 and a ValueDelta of 2, it
    /// gives 2, where ResetToZero gives 0 and the delta alone gives 7.
    /// </summary>
    [F(4)] public bool ResetToZeroAndApplyDelta;
}

[Kind(7)]
public partial class RefreshFtueUIElementsAction : BaseActionTemplate;

[Kind(8)]
public partial class WaitAction : BaseActionTemplate
{
    [F(1)] public float waitSeconds;
    /// <summary>Whether touches are ignored during the wait.</summary>
    [F(2)] public bool lockInteraction;
}

[Kind(9)]
public partial class AskPushNotificationsAction : BaseActionTemplate
{
    [F(1)] public bool showNativeDialog;
}

[Kind(10)]
public partial class DispatchExternalEventAction : BaseActionTemplate
{
    [F(1)] public string eventName;
    [F(2)] public bool eventCanOnlyFireOnce;
}

[Kind(11)]
public partial class ShowFeatureUnlockedDialogAction : BaseActionTemplate
{
    /// <summary>
    /// The flags of this record are independent, so one action can name several features at once.
    /// </summary>
    [F(1)] public bool unlockedRecordBox;
    [F(3)] public bool unlockedSocial;
    [F(4)] public bool unlockedLeaderboards;
    [F(5)] public bool unlockedCollection;
    [F(6)] public bool unlockedShop;
    [F(7)] public bool unlockedMedalChase;
}

[Kind(12)]
public partial class ShowFtueSelectSongAction : BaseActionTemplate;

[Kind(13)]
public partial class ShowQuestionnaireAction : BaseActionTemplate
{
    [F(1)] public partial QuestionnaireTemplate? questionnaire { get; set; }
}

[Kind(14)]
public partial class SetFtueElementVisibilityAction : BaseActionTemplate
{
    [F(1)] public string[] elements;
    /// <summary>
    /// One value for the whole list, so showing some elements and hiding others takes two actions.
    /// </summary>
    [F(2)] public YesNoAny show;
}

[Kind(15)]
public partial class ScrollToShopItemAction : BaseActionTemplate
{
    /// <summary>
    /// A prefix can fit several items: "gem" fits both "gem_small" and "gem_large".
    /// </summary>
    [F(1)] public string itemNameBeginsWith;
}

[Kind(20)]
public partial class InitialiseVideoAdsAction : BaseActionTemplate;

[Kind(21)]
public partial class FtueTriggerAction : BaseActionTemplate
{
    /// <summary>The event that this action triggers.</summary>
    [F(1)] public FtueTriggerEventType trigger;
    /// <summary>
    /// Says which element the event concerns, for events such as OnTriggerableClicked. It can be
    /// null, since other events, such as OnMedalGained, concern no element.
    /// </summary>
    [F(2)] public partial FtueTriggerableTemplate? triggerable { get; set; }
    [F(3)] public bool waitToFinish;
}

[Kind(22)]
public partial class ShowAppleMusicUpsellAction : BaseActionTemplate;

[Kind(23)]
public partial class RefreshShopSystemAction : BaseActionTemplate;

[Kind(24)]
public partial class ConditionalAction : BaseActionTemplate
{
    /// <summary>The condition under which the actions are run.</summary>
    [F(1)] public partial RequirementTemplate? requirement { get; set; }
    /// <summary>
    /// Can contain another ConditionalAction, whose actions then depend on both requirements.
    /// </summary>
    [F(2)] public BaseActionTemplate[] actions;
}
