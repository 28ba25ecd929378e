namespace Kestrine.Screens.Boxes;

/// <summary>A case that catches cards, and says when it is full.</summary>
public sealed class CaseOpeningSequenceCaseElement : UIElement
{
    [Authored] CaseElement caseElement = null!;
    [Authored] UIRect cardTarget = null!;
    [Authored] FlowMotion animateIn = null!;
    [Authored] FlowMotion onCardLandedAnimation = null!;
    [Authored] FlowMotion onCaseFilledAnimation = null!;
    [Authored] SceneObject boxFilledGO = null!;

    int count, required;

    public UIRect CardTarget => cardTarget;
    public FlowMotion AnimateIn => animateIn;
    public FlowMotion OnCaseFilledAnimation => onCaseFilledAnimation;
    public bool WasFilled { get; private set; }

    /// <param name="startingCount">What was in it before.</param>
    public void Setup(CaseTemplate caseTemplate, int startingCount, int currentRequired)
    {
        (count, required, WasFilled) = (startingCount, currentRequired, false);
        boxFilledGO.Active = false;
        caseElement.Setup(caseTemplate, count, required);
    }

    public void OnCardLandedInside(int cardsGained)
    {
        onCardLandedAnimation.PlayFromStart();
        count += cardsGained;
        // It stays full: what is in it comes next.
        WasFilled |= caseElement.CaseTemplate is { card.currency: null } && required > 0 && count >= required;
        caseElement.SetCount(WasFilled ? required : count, required);
    }
}
