namespace Kestrine.Play.Hud;

/// <summary>The word for one judgement. Its text is laid out before the play, so that showing it takes no time during the song.</summary>
public sealed class AccuracyFeedbackText : Component
{
    [Authored] TamberText Text = null!;
    [Authored] TamberText? BonusText = null;
    [Authored] CanvasGroup group = null!;
    [Authored] Canvas canvas = null!;
    [Authored] FlowMotion? pumpAnimation = null;

    public float Alpha { get => group.Alpha; set => group.Alpha = value; }

    public void Initialise(Translation translation, Color colour, float characterSpacing, bool showBonus)
    {
        Text.CharacterSpacing = characterSpacing;
        Text.SetLoc(translation);
        Text.Color = colour;
        Text.KeepLayout();
        if (BonusText)
        {
            BonusText.Color = colour;
            BonusText.Object.Active = showBonus;
        }
        Alpha = 1;
        SetVisible(false);
    }

    public void SetVisible(bool visible) => canvas.Enabled = visible;

    public void Play()
    {
        if (pumpAnimation) pumpAnimation.PlayFromStart();
    }
}
