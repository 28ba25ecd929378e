/*
 * Holds what the visuals for the question types share: the skip button, the progress text, the
 * animations and the way back to the dialog. The dialog calls Setup, then AnimateIn, and later
 * AnimateOut. In between, a tap on an answer or on skip is first reported through
 * answerSelectedAction, and then moveToNextQuestionAction asks for the next question, where null
 * means the end.
 */
using System.Collections;
using Kestrine.Game.Sound;

namespace Kestrine.Screens.FirstRun;

/// <summary>Shows questions of one type, which the configuration names for each question.</summary>
public abstract class QuestionnaireVisual : UIElement
{
    [Inject] protected readonly VantorFactory vantorFactory = null!;
    [Inject] protected readonly EventBus eventBus = null!;

    [Authored] QuestionnaireVisualType visualType = QuestionnaireVisualType.NA;
    [Authored] string visualId = "";
    [Authored] UIButtonText skipButton = null!;
    [Authored] TamberText? progressText = null;
    [Authored] FlowMotion animateIn = null!;
    [Authored] FlowMotion animateOut = null!;

    protected QuestionnaireQuestionTemplate questionTemplate = null!;
    protected Action<QuestionnaireAnswerTemplate, int> answerSelectedAction = null!;
    protected Action<QuestionnaireQuestionTemplate?> moveToNextQuestionAction = null!;

    public QuestionnaireVisualType VisualType => visualType;
    public string VisualId => visualId;

    /// <summary>
    /// Added once, but reads the fields at the time of the tap, so it serves whichever question was
    /// set up last.
    /// </summary>
    [Inject]
    void ListenToSkip() => skipButton.AddListener(() =>
    {
        if (questionTemplate.SkipAnswerTemplate is { } skip) answerSelectedAction(skip, 1);
        moveToNextQuestionAction(questionTemplate.SkipAnswerTemplate?.nextQuestion);
    });

    public void Setup(
        QuestionnaireTemplate questionnaire, QuestionnaireQuestionTemplate question,
        Action<QuestionnaireAnswerTemplate, int> answerSelectedAction, Action<QuestionnaireQuestionTemplate?> moveToNextQuestionAction)
    {
        questionTemplate = question;
        this.answerSelectedAction = answerSelectedAction;
        this.moveToNextQuestionAction = moveToNextQuestionAction;
        skipButton.Object.Active = question.SkipAnswerTemplate != null;
        // If the skip answer has no text of its own, the button keeps the one it had.
        if (question.SkipAnswerTemplate?.textLoc is { } text) skipButton.SetLoc(text);
        if (progressText)
        {
            progressText.Object.Active = questionnaire.displayProgress;
            progressText.SetLoc(TamberLang.GetTranslator("questionnaire-page-progress")
                .Bind("page", question.PageNumber).Bind("total", questionnaire.maxNumPages));
        }
        // Comes last, since overrides such as the one in MultiChoiceQuestionnaireVisual read
        // questionTemplate.
        Setup();
    }

    protected abstract void Setup();

    /// <summary>Reports an answer, and moves on to the next question. Overridden by visuals that allow several answers.</summary>
    protected virtual void HandleAnswerSelected(QuestionnaireAnswerElement element)
    {
        element.SetSelected(1);
        answerSelectedAction(element.AnswerTemplate, 1);
        moveToNextQuestionAction(element.AnswerTemplate.nextQuestion);
    }

    /// <summary>
    /// Not an iterator itself, so the sound is posted at the call, before the returned animation is
    /// stepped.
    /// </summary>
    public IEnumerator AnimateIn()
    {
        if (questionTemplate.fadeInAudioEvent is { } sound) eventBus.Fire(new PostAudioEvent(sound));
        return animateIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>
    /// Uses the sound of the question being left, so it has to be called before Setup replaces
    /// questionTemplate.
    /// </summary>
    public IEnumerator AnimateOut()
    {
        if (questionTemplate.fadeOutAudioEvent is { } sound) eventBus.Fire(new PostAudioEvent(sound));
        return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
