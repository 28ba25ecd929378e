namespace Kestrine.Screens.FirstRun;

/// <summary>Tiles of which several can be chosen; a second tap may say "I love it".</summary>
public sealed class MultiChoiceQuestionnaireVisual : BasicQuestionnaireVisual
{
    [Authored] UIButton continueButton = null!;
    [Authored] TamberText answerCapText = null!;
    [Authored] FlowMotion? flashCapText = null;

    /// <summary>Each as often as it was stacked.</summary>
    readonly List<QuestionnaireAnswerElement> selectedAnswers = [];

    QuestionnaireMultiChoiceSettings Settings => Question.multiChoiceSettings ?? new();

    [Inject]
    void Listen() => continueButton.AddListener(Continue);

    protected override void Setup()
    {
        selectedAnswers.Clear();
        base.Setup();
        RefreshCap();
    }

    protected override void HandleAnswerSelected(QuestionnaireAnswerElement element)
    {
        var stacked = selectedAnswers.Count(selected => selected == element);
        if (stacked == 1 && Settings.numStacksPerChoice > 1) selectedAnswers.Add(element);
        else if (stacked > 0) selectedAnswers.RemoveAll(selected => selected == element);
        else if (Settings.MaxChoices != -1 && CountAnswers() >= Settings.MaxChoices)
        {
            if (flashCapText) flashCapText.PlayFromStart();
            return;
        }
        else selectedAnswers.Add(element);
        element.SetSelected(selectedAnswers.Count(selected => selected == element));
        RefreshCap();
    }

    int CountAnswers() => selectedAnswers.Distinct().Count();

    void RefreshCap()
    {
        var count = CountAnswers();
        answerCapText.SetLoc(TamberLang.GetTranslator(count > 0 ? "multi-choice-questionnaire-how-many-selected" : "multi-choice-questionnaire-select-up-to-max-choices")
            .Bind("min", Settings.MinChoices).Bind("max", Settings.MaxChoices).Bind("selectedAnswers", count).Bind("maxChoices", Settings.MaxChoices));
        continueButton.Interactable = count >= Settings.MinChoices;
    }

    void Continue()
    {
        foreach (var element in selectedAnswers.Distinct())
            Answer(element.AnswerTemplate, selectedAnswers.Count(selected => selected == element));
        moveToNextQuestion(Settings.NextQuestion);
    }
}
