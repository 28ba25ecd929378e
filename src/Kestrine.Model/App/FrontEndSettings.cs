/*
 * Holds front-end settings that are data for screens, popups, tips and messages. Most records
 * stand alone, but error handling forms a chain: ErrorHandlingTemplate lists mappings, and each
 * mapping leads from an error code to a PopupText, which carries the texts and the prefab.
 * Translations and assets are mostly nullable, so a reader has to cope with a missing one.
 */
namespace Kestrine.Model.App;

[Record]
public partial class FrontEndConfigTemplate : TesselItem
{
    [F(1)] public CallingCardConfigTemplate? CallingCardConfig;
    [F(2)] public partial List<Grade> MedalGrades { get; set; }
    [F(3)] public partial VantorAsset? perfectGradeIcon { get; set; }
    [F(4)] public partial Grade? perfectGradeBase { get; set; }
    /// <summary>
    /// A float in seconds, not a TimeSpan, so 1.5 means one and a half seconds.
    /// </summary>
    [F(5)] public float StarMilestoneScreenSongPreviewLenSecs;
    [F(6)] public partial AudioEvent? perfectGradeRewardAudio { get; set; }
    /// <summary>
    /// Requirement, delay and trigger together describe one bubble. The requirement and the trigger
    /// can be null, but the delay has a value in any case, so a delay of 0 doesn't show that the
    /// bubble is unconfigured.
    /// </summary>
    [F(7)] public RequirementTemplate? showPlaySongBubbleRequirement;
    [F(8)] public float showPlaySongBubbleDelay;
    [F(9)] public partial FtueTriggerTemplate? showPlaySongBubbleTrigger { get; set; }
    /// <summary>
    /// The deluxe icon, base grade and audio mirror the three perfectGrade members but are set
    /// separately, so a change to the one set doesn't carry over.
    /// </summary>
    [F(10)] public partial VantorAsset? perfectDeluxeGradeIcon { get; set; }
    [F(11)] public partial Grade? perfectDeluxeGradeBase { get; set; }
    [F(12), Unread] public partial AudioEvent? perfectDeluxeGradeRewardAudio { get; set; }
}

[Record]
public partial class LoadingScreens : TesselItem
{
    [F(1)] public partial VantorAsset? RhythmGame { get; set; }
    [F(2)] public partial VantorAsset? Default { get; set; }
    [F(3)] public partial VantorAsset? IntroQuestionnaire { get; set; }
    [F(4)] public partial VantorAsset? ArtistRhythmGame { get; set; }
}

[Record]
public partial class LoadingTips : TesselItem
{
    [F(2, Repeated)] public partial Translation[] TipsLoc { get; set; }
}

[Record]
public partial class PopupText : TesselItem
{
    [F(1, Always)] public uint id;
    [F(8)] public partial VantorAsset? PrefabAsset { get; set; }
    [F(9, Always)] public string idLabel;
    [F(10)] public partial Translation? TitleLoc { get; set; }
    [F(11)] public partial Translation? DescriptionLoc { get; set; }
}

[Record]
public partial class ErrorHandlingTemplate : TesselItem
{
    /// <summary>
    /// An array doesn't enforce unique codes. If two entries have the same ErrorCode, which one
    /// wins depends on how the reader searches, so keep one entry for each code.
    /// </summary>
    [F(1)] public ErrorToPopupMappingTemplate[] ErrorCodeMappings;
}

[Record]
public partial class ErrorToPopupMappingTemplate : TesselItem
{
    [F(1)] public int ErrorCode;
    /// <summary>
    /// Can be null, so a mapping may carry only a code and autoRestartOnResume.
    /// </summary>
    [F(2)] public partial PopupText? Popup { get; set; }
    [F(3)] public bool autoRestartOnResume;
}

[Record]
public partial class OptionsUiSettings : TesselItem
{
    [F(1), Unread] public partial RhythmGameScoreColourCollection[] PerfectPlusOverides { get; set; }
    [F(2), Unread] public partial RhythmGameScoreColourCollection? DefaultPerfectColour { get; set; }
    [F(3), Unread] public partial RhythmGameScoreColourCollection? AlternativePerfectColour { get; set; }
    [F(4)] public partial QuestionnaireTemplate? MusicPreferenceQuestionnaire { get; set; }
    [F(5)] public partial QuestionnaireQuestionTemplate? ChangeMusicPreferenceDialogQuestion { get; set; }
    /// <summary>The weight, in thousandths, from which a music preference is shown as loved instead of liked.</summary>
    [F(6)] public int MusicPreferenceWeight3dpThresholdForSuperLike;
}

[Record]
public partial class ToasterDisplayTemplate : TesselItem
{
    [F(1)] public partial Translation? Title { get; set; }
    [F(2)] public partial Translation? Message { get; set; }
    [F(3)] public string AnalyticsUIViewId;
    [F(4)] public partial VantorAsset? CustomImage { get; set; }
}

[Record]
public partial class TextQueryTemplate : TesselItem
{
    [F(1)] public string Text;
    /// <summary>
    /// False unless set, so a query asks for an exact match only when told to.
    /// </summary>
    [F(2)] public bool MatchExact;
}

[Record]
public partial class WebBrowserSettings : TesselItem
{
    [F(1), Unread] public partial VantorAsset? BrowserBridgeAsset { get; set; }
}
