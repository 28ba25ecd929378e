namespace Kestrine.Model.Tutorials;

public enum QuestionnaireVisualType : byte { NA, Basic, Beatmap, MultiChoice }

[Record]
public partial class QuestionnaireTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string title;
    [F(3)] public partial QuestionnaireQuestionTemplate? firstQuestion { get; set; }
    [F(4)] public partial VantorAsset? prefab { get; set; }
    [F(5, Always)] public string idLabel;
    /// <summary>The total number of pages, which is shown next to each page's own number.</summary>
    [F(6)] public int maxNumPages;
    [F(7)] public bool displayProgress;
    [F(8)] public partial Translation? titleLoc { get; set; }
}

[Record]
public partial class QuestionnaireQuestionTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(3)] public QuestionnaireAnswerTemplate[] answers;
    [F(4)] public QuestionnaireVisualType visualType;
    [F(5, Always)] public string idLabel;
    [F(6)] public bool shuffleQuestions;
    [F(7)] public bool reverseQuestionsHalfTheTime;
    [F(8)] public string visualId;
    [F(11)] public QuestionnaireMultiChoiceSettings? multiChoiceSettings;
    /// <summary>The answer that is given when the player skips the question. If null, the question can't be skipped.</summary>
    [F(12)] public QuestionnaireAnswerTemplate? SkipAnswerTemplate;
    [F(13)] public int PageNumber;
    [F(14)] public partial Translation? questionLoc { get; set; }
    [F(15)] public partial AudioEvent? fadeInAudioEvent { get; set; }
    [F(16)] public partial AudioEvent? fadeOutAudioEvent { get; set; }
}

[Record]
public partial class QuestionnaireAnswerTemplate : TesselItem
{
    [F(2)] public partial QuestionnaireQuestionTemplate? nextQuestion { get; set; }
    /// <summary>The answer's name in reports.</summary>
    [F(3)] public string analyticsAnswerId;
    [F(4)] public partial VantorAsset? artwork { get; set; }
    [F(5)] public GradientTO? gradient;
    [F(6)] public partial Translation? textLoc { get; set; }
    [F(7)] public SongWeightingTagAndValues[] weightingTagModifiers;
    [F(8)] public partial AudioEvent[] clickedAudioStepEvents { get; set; }
    [F(9)] public partial AudioEvent? pressDownAudioEvent { get; set; }
    [F(10)] public partial AudioEvent? clickCancelledAudioEvent { get; set; }
}

[Record]
public partial class QuestionnaireMultiChoiceSettings : TesselItem
{
    [F(1)] public int MinChoices;
    /// <summary>The number of answers that can be chosen; -1 means no limit.</summary>
    [F(2)] public int MaxChoices;
    [F(3)] public partial QuestionnaireQuestionTemplate? NextQuestion { get; set; }
    /// <summary>If 2 or more, the player can choose the same answer twice, to give it more weight.</summary>
    [F(4)] public int numStacksPerChoice;
}
