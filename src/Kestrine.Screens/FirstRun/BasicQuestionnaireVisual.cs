namespace Kestrine.Screens.FirstRun;

/// <summary>Shows the answers in a list. A tap on an answer chooses it, and leads to the next question.</summary>
public class BasicQuestionnaireVisual : QuestionnaireVisual
{
    [Authored] TamberText? titleLabel = null;
    [Authored] QuestionnaireAnswerElement? answerTemplate = null;

    protected readonly List<QuestionnaireAnswerElement> answerElements = [];

    [Inject]
    void HideTemplate() => GameObjectUtils.SetActiveIfExists(answerTemplate, false);

    protected override void Setup()
    {
        if (titleLabel) titleLabel.SetLoc(questionTemplate.questionLoc);
        foreach (var element in answerElements) element.Object.Destroy();
        answerElements.Clear();
        if (!answerTemplate) return;

        QuestionnaireAnswerTemplate[] answers = [.. questionTemplate.answers];
        if (questionTemplate.shuffleQuestions) Random.Shared.Shuffle(answers);
        // Reversed each time, whatever the setting's name says.
        else if (questionTemplate.reverseQuestionsHalfTheTime) Array.Reverse(answers);

        answerTemplate.Object.Active = true;
        foreach (var answer in answers)
        {
            var element = vantorFactory.InstantiateFromPrefab(answerTemplate, answerTemplate.Object.Parent)!;
            element.Setup(answer, HandleAnswerSelected);
            answerElements.Add(element);
        }
        answerTemplate.Object.Active = false;
    }
}
