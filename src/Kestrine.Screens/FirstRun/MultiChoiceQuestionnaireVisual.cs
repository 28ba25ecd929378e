namespace Kestrine.Screens.FirstRun;

/// <summary>Tiles of which several can be chosen; a second tap may say "I love it".</summary>
public sealed class MultiChoiceQuestionnaireVisual : BasicQuestionnaireVisual
{
    [Authored] UIButton continueButton = null!;
    [Authored] TamberText answerCapText = null!;
    [Authored] FlowMotion? flashCapText = null;

    /// <summary>Each as often as it was stacked.</summary>
    readonly List<QuestionnaireAnswerElement> selectedAnswers = [];

    QuestionnaireMultiChoiceSettings MultiChoiceSettings => questionTemplate.multiChoiceSettings ?? new();
    bool UnlimitedChoices => MultiChoiceSettings.MaxChoices == -1;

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
        if (stacked == 1 && MultiChoiceSettings.numStacksPerChoice > 1) selectedAnswers.Add(element);
        else if (stacked > 0) selectedAnswers.RemoveAll(selected => selected == element);
        else if (!UnlimitedChoices && CountAnswers() >= MultiChoiceSettings.MaxChoices)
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
        var (count, min, max) = (CountAnswers(), MultiChoiceSettings.MinChoices, MultiChoiceSettings.MaxChoices);
        var text = count > 0
            ? UnlimitedChoices ? "multi-choice-questionnaire-selected" : "multi-choice-questionnaire-how-many-selected"
            : min >= 2 ? "multi-choice-questionnaire-more-than-one"
            : UnlimitedChoices ? "multi-choice-questionnaire-unlimited-choices" : "multi-choice-questionnaire-select-up-to-max-choices";
        answerCapText.SetLoc(TamberLang.GetTranslator(text)
            .Bind("min", min).Bind("max", max).Bind("selectedAnswers", count).Bind("maxChoices", max));
        continueButton.Interactable = count >= min;
    }

    void Continue()
    {
        foreach (var element in selectedAnswers.Distinct())
            answerSelectedAction(element.AnswerTemplate, selectedAnswers.Count(selected => selected == element));
        moveToNextQuestionAction(MultiChoiceSettings.NextQuestion);
    }
}
