using Kestrine.Game.Widgets.Pictures;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.FirstRun;

/// <summary>An answer that the player can choose, with its picture and colours, and a mark while it is chosen.</summary>
public sealed class QuestionnaireAnswerElement : UIElement
{
    [Authored] UIButtonText textButton = null!;
    [Authored] DynamicContextImage? artwork = null;
    /// <summary>The colours behind the picture.</summary>
    [Authored] GradientCore? gradientCore = null;
    [Authored] FlowMultiToggle state = null!;

    Action<QuestionnaireAnswerElement>? onSelected;
    (bool AreShown, Gradient? Gradient)? authoredColours;

    public QuestionnaireAnswerTemplate AnswerTemplate { get; private set; } = null!;

    [Inject]
    void Listen() => textButton.AddListener(() => onSelected?.Invoke(this));

    public void Setup(QuestionnaireAnswerTemplate answer, Action<QuestionnaireAnswerElement>? onSelected = null)
    {
        AnswerTemplate = answer;
        this.onSelected = onSelected;
        textButton.SetLoc(answer.textLoc);
        textButton.SetTouchSounds(answer.pressDownAudioEvent, answer.clickCancelledAudioEvent);
        if (artwork) artwork.SetImage(answer.artwork);
        ShowColours(answer.gradient?.ToGradient());
        state.Setup();
        SetSelected(0);
    }

    /// <summary>Shows the answer's colours. For an answer without colours, restores the original ones.</summary>
    void ShowColours(Gradient? colours)
    {
        if (!gradientCore) return;
        authoredColours ??= (gradientCore.Object.Active, gradientCore.Gradient);
        (gradientCore.Object.Active, gradientCore.Gradient) = colours is null ? authoredColours.Value : (true, colours);
    }

    public void SetSelected(int stackCount)
    {
        state["Selected"] = stackCount > 0;
        state["Selected2"] = stackCount > 1;
        SetupNextClickSound(stackCount);
    }

    public void SetupNextClickSound(int stackCount)
    {
        // A sound's index is the number of times that the answer is selected after the tap. Sound 0 is for a tap that deselects the answer.
        if (AnswerTemplate.clickedAudioStepEvents is { Length: > 0 } sounds)
            textButton.SetTapSound(sounds[(stackCount + 1) % sounds.Length]);
    }
}
