/*
 * Runs a questionnaire as a chain of coroutines, one for each question. TransitionToQuestion takes
 * the old visual away, finds one for the new question and gives it two callbacks:
 * HandleAnswerSelected reports an answer, and MoveToNextQuestion starts the next transition. A
 * null question ends the chain in OnAllQuestionsAnswered. Both callbacks have no effect here
 * unless the dialog is Active. Setup has to run before the transition in, which starts with the
 * questionnaire's first question.
 */
using System.Collections;

namespace Kestrine.Screens.FirstRun;

/// <summary>Shows each question with the visual for its type.</summary>
public class QuestionnaireDialog : UIDialog
{
    protected const string LockName = "QuestionnaireDialog";
    const int NoVisual = 1000;

    [Inject] readonly QuestionnaireController questionnaireController = null!;

    [Authored] QuestionnaireVisual[] visuals = [];
    /// <summary>The topic of all questions.</summary>
    [Authored] TamberText? titleLabel = null;

    readonly HashSet<QuestionnaireQuestionTemplate> passedOver = [];
    Action? onComplete;

    public QuestionnaireTemplate? ActiveQuestionnaire { get; private set; }
    public QuestionnaireQuestionTemplate? ActiveQuestion { get; private set; }
    public QuestionnaireVisual? ActiveVisual => Array.Find(visuals, static visual => visual.Object.Active);

    /// <summary>
    /// Without this, ActiveVisual could find a visual that was never set up, and the first
    /// TakeQuestionAway would animate it out.
    /// </summary>
    [Inject]
    void HideVisuals()
    {
        foreach (var visual in visuals) visual.Object.Active = false;
    }

    public virtual void Setup(QuestionnaireTemplate questionnaire, Action? onComplete)
    {
        ActiveQuestionnaire = questionnaire;
        this.onComplete = onComplete;
        SetDestroyOnTransitionOut(true);
        if (titleLabel) titleLabel.SetLocalisedText(Lang.Tran(questionnaire.titleLoc) ?? questionnaire.title);
    }

    protected override IEnumerator TransitionIn()
    {
        // Runs beside the dialog's own transition, so the first question is animated in without
        // waiting for it.
        coroutineRunner.StartCoroutine(TransitionToQuestion(ActiveQuestionnaire?.firstQuestion));
        return base.TransitionIn();
    }

    IEnumerator TransitionToQuestion(QuestionnaireQuestionTemplate? question)
    {
        // Held until the coroutine ends, so input stays locked while one question is swapped for
        // another.
        using var inputLock = eventBus.LockInteraction(LockName);
        yield return TakeQuestionAway();
        // Changes only after the old visual has gone, so ActiveQuestion matches what is shown
        // until then.
        ActiveQuestion = question;

        if (question == null)
        {
            // The dialog can't be closed during its transition.
            while (State == ScreenState.TransitioningIn) yield return null;
            OnAllQuestionsAnswered();
            yield break;
        }

        if (FindVisual(question) is not { } next)
        {
            Logger.WarnWithCode(
                "Ftue", NoVisual, $"Questionnaire prefab [{Name}], has no valid visuals [{question.visualType},{question.visualId}]");
            // Skips the question, since an empty page would be a dead end. If it comes up again, the questionnaire ends instead of going on
            // for ever.
            var answer = passedOver.Add(question) ? question.SkipAnswerTemplate ?? question.answers.FirstOrDefault() : null;
            yield return TransitionToQuestion(answer?.nextQuestion);
            yield break;
        }

        next.Object.Active = true;
        // AnimateIn reads the question for its sound, so Setup has to come first.
        next.Setup(ActiveQuestionnaire!, question, HandleAnswerSelected, MoveToNextQuestion);
        yield return next.AnimateIn();
    }

    protected IEnumerator TakeQuestionAway()
    {
        if (ActiveVisual is not { } last) yield break;
        yield return last.AnimateOut();
        last.Object.Active = false;
    }

    /// <summary>
    /// An empty visualId accepts the first visual of the right type.
    /// </summary>
    QuestionnaireVisual? FindVisual(QuestionnaireQuestionTemplate question) =>
        Array.Find(visuals, visual => visual.VisualType == question.visualType
            && (string.IsNullOrEmpty(question.visualId) || visual.VisualId == question.visualId));

    protected virtual void HandleAnswerSelected(QuestionnaireAnswerTemplate answer, int stackedCount)
    {
        if (State == ScreenState.Active && ActiveQuestion is { } question)
            questionnaireController.SendAnswerAnalytics(question, answer, stackedCount);
    }

    void MoveToNextQuestion(QuestionnaireQuestionTemplate? next)
    {
        if (State != ScreenState.Active) return;
        if (next == null) OnAllQuestionsAnswered();
        else coroutineRunner.StartCoroutine(TransitionToQuestion(next));
    }

    /// <summary>
    /// Calls back before closing. An override can delay both by calling this at its end.
    /// </summary>
    protected virtual void OnAllQuestionsAnswered()
    {
        onComplete?.Invoke();
        TryClose();
    }
}
