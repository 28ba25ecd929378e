namespace Kestrine.Screens.Boxes;

/// <summary>A case while a box is opened. It collects cards and shows when it is full, or is one of several cases to choose from.</summary>
public sealed class CaseOpeningSequenceCaseElement : UIElement
{
    [Inject] readonly UserCases userCases = null!;

    [Authored] CaseElement? caseElement = null;
    [Authored] UIRect? cardTarget = null;
    /// <summary>Shows how full the case will be with the new cards.</summary>
    [Authored] Image? preFillBar = null;
    [Authored] FlowMotion? animateIn = null, onCardLandedAnimation = null, onCaseFilledAnimation = null;
    [Authored] SceneObject? boxFilledGO = null;
    [Authored] TamberText? boxFilledCountTxt = null;
    /// <summary>Shown if the case has become full more than once since Setup.</summary>
    [Authored] SceneObject? boxFilledAgainGO = null;
    [Authored] FlowMotion? boxFilledAni = null;
    [Authored] UIButton? button = null;

    int count, endCount, required;

    public UIRect CardTarget => cardTarget ? cardTarget : Rect;
    public FlowMotion? AnimateIn => animateIn;
    public FlowMotion? OnCaseFilledAnimation => onCaseFilledAnimation;
    public Action<CaseOpeningSequenceCaseElement>? ButtonCallback { get; set; }
    public CaseTemplate? CaseTemplate { get; private set; }
    /// <summary>How many times the case has become full since Setup. Its boxes are opened next.</summary>
    public int BoxFilledCount { get; private set; }

    [Inject]
    void Listen() => button.TryAddListener(() => ButtonCallback?.Invoke(this));

    /// <summary>Shows the case as the player saw it last.</summary>
    public void Setup(CaseTemplate caseTemplate, int potentialGain) =>
        Setup(caseTemplate, userCases.GetLastSeenCardCountForCase(caseTemplate),
            userCases.GetLastSeenCardCountRequiredToOpenCase(caseTemplate), potentialGain);

    /// <param name="startingCount">The number of cards in the case before new cards are added.</param>
    public void Setup(CaseTemplate caseTemplate, int startingCount, int currentRequired, int potentialGain)
    {
        CaseTemplate = caseTemplate;
        count = startingCount;
        endCount = startingCount + potentialGain;
        BoxFilledCount = 0;
        required = currentRequired < 1 ? userCases.GetLastSeenCardCountRequiredToOpenCase(caseTemplate) : currentRequired;
        if (boxFilledGO) boxFilledGO.Active = false;
        if (boxFilledAgainGO) boxFilledAgainGO.Active = false;
        if (caseElement) caseElement.Setup(caseTemplate, count, required);
        ShowEndCount();
    }

    void ShowEndCount()
    {
        if (preFillBar) preFillBar.FillAmount = required < 1 ? 0 : Math.Clamp((float)endCount / required, 0, 1);
    }

    public void OnCardLandedInside(int cardsGained)
    {
        if (onCardLandedAnimation) onCardLandedAnimation.PlayFromStart();
        count += cardsGained;

        // Coins and gems don't fill a case, since they are paid out at once.
        if (CaseTemplate is { card.currency: null } && required > 0 && count >= required)
        {
            BoxFilledCount++;
            count -= required;
            endCount -= required;
            required = userCases.GetCardCountRequiredToOpenCase(CaseTemplate, required, 1);
            ShowEndCount();
            if (boxFilledGO) boxFilledGO.Active = true;
            if (boxFilledAgainGO) boxFilledAgainGO.Active = BoxFilledCount > 1;
            if (boxFilledCountTxt) boxFilledCountTxt.SetLoc(BoxFilledCount);
            if (boxFilledAni) boxFilledAni.PlayFromStart();
        }

        if (caseElement) caseElement.SetCount(count, required, animateBar: true);
    }
}
