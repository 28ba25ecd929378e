/*
 * Collects answers in selectedAnswers until the player continues, and then reports them together.
 * A tap reaches HandleAnswerSelected, which adds, stacks or removes the answer, and RefreshCap
 * then updates the hint and the continue button. The limits come from the question's settings and
 * count different answers, not stacked taps.
 */
namespace Kestrine.Screens.FirstRun;

/// <summary>Lets the player choose several answers. A second tap on an answer may stand for "I love it".</summary>
public sealed class MultiChoiceQuestionnaireVisual : BasicQuestionnaireVisual
{
    [Authored] UIButton continueButton = null!;
    [Authored] TamberText answerCapText = null!;
    [Authored] FlowMotion? flashCapText = null;
    [Authored] FlowMultiToggle? state = null;
    [Authored] string NotEnoughAnswersSelectedState = "NotEnoughAnswersSelected";
    /// <summary>
    /// Whether pairs of neighbouring answers stay together when the answers are shuffled. For layouts that show two answers side by side.
    /// </summary>
    [Authored] bool randomiseRowsThenColumns = false;

    /// <summary>Contains each answer as many times as it is selected.</summary>
    readonly List<QuestionnaireAnswerElement> selectedAnswers = [];

    QuestionnaireMultiChoiceSettings MultiChoiceSettings => questionTemplate.multiChoiceSettings ?? new();
    public int MinChoices => MultiChoiceSettings.MinChoices;
    public int MaxChoices => MultiChoiceSettings.MaxChoices;
    public bool UnlimitedChoices => MaxChoices == -1;

    [Inject]
    void Listen() => continueButton.AddListener(Continue);

    protected override void Setup()
    {
        selectedAnswers.Clear();
        base.Setup();
        if (randomiseRowsThenColumns) ShuffleRows();
        RefreshCap();
    }

    void ShuffleRows()
    {
        // Five answers make the rows 01, 23 and 4. Shuffled to 4, 32, 01, they are sorted to 32,
        // 01, 4, since the sort is stable and keeps the random order of the full rows.
        var rows = answerElements.Chunk(2).ToArray();
        Random.Shared.Shuffle(rows);
        foreach (var row in rows) Random.Shared.Shuffle(row);
        // An incomplete row goes to the end. Anywhere else, it would separate the pairs after it.
        QuestionnaireAnswerElement[] shuffled = [.. rows.OrderByDescending(static row => row.Length).SelectMany(static row => row)];
        answerElements.Clear();
        answerElements.AddRange(shuffled);
        // Moves each element behind its siblings in turn, which leaves them in the same order as
        // the list.
        foreach (var element in shuffled) element.Object.SiblingIndex = element.Object.Parent!.Children.Count - 1;
    }

    protected override void HandleAnswerSelected(QuestionnaireAnswerElement element)
    {
        var stacked = selectedAnswers.Count(selected => selected == element);
        // With stacking, taps take an answer from 0 to 1 to 2 and back to 0. Without it, they go
        // from 0 to 1 to 0. Both cases come before the cap check, so a full selection can still be
        // stacked or reduced.
        if (stacked == 1 && MultiChoiceSettings.numStacksPerChoice > 1) selectedAnswers.Add(element);
        else if (stacked > 0) selectedAnswers.RemoveAll(selected => selected == element);
        else if (!UnlimitedChoices && CountAnswers() >= MaxChoices)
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
        var min = MinChoices;
        var max = MaxChoices;
        answerCapText.SetLoc(TamberLang.GetTranslator(GetCapText(count, min))
            .Bind("min", min).Bind("max", max).Bind("selectedAnswers", count).Bind("maxChoices", max));
        continueButton.Interactable = count >= min;
        if (state) state[NotEnoughAnswersSelectedState] = count < min;
    }

    string GetCapText(int count, int min)
    {
        if (count > 0) return UnlimitedChoices ? "multi-choice-questionnaire-selected" : "multi-choice-questionnaire-how-many-selected";
        if (min >= 2) return "multi-choice-questionnaire-more-than-one";
        return UnlimitedChoices
            ? "multi-choice-questionnaire-unlimited-choices" : "multi-choice-questionnaire-select-up-to-max-choices";
    }

    void Continue()
    {
        // Two taps on A and one on B are reported as A with 2 and B with 1. This has to precede
        // the move, which may end the questionnaire or change the question that answers are
        // recorded for.
        foreach (var element in selectedAnswers.Distinct())
            answerSelectedAction(element.AnswerTemplate, selectedAnswers.Count(selected => selected == element));
        moveToNextQuestionAction(MultiChoiceSettings.NextQuestion);
    }
}
