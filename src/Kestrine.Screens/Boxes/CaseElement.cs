using Kestrine.Game.Widgets.Pictures;
using Kestrine.Screens.PrizeStage;
using Vantor.Animation;

namespace Kestrine.Screens.Boxes;

public sealed class CaseInventoryListState : TypedFlowMultiToggle<CaseInventoryListState.State>
{
    public enum State { CanAdd = 0, AllSongsOwned = 1, SongsNotAvailableYet = 2 }

    public void Show(CasesSystem.CaseStateUI shown)
    {
        Setup();
        foreach (var state in Enum.GetValues<State>()) this[state] = (int)state == (int)shown;
    }
}

/// <summary>A case, which opens when it has enough cards of its kind, and contains a song.</summary>
public sealed class CaseElement : UIElement
{
    [Inject] readonly UserCases userCases = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText? caseName = null;
    [Authored] TamberText? counter = null, countRequired = null, counterAndRequiredCombination = null;
    [Authored] GachaBox2DElement? gachaBox = null;
    [Authored] BoxLight? boxLight = null;
    /// <summary>Graphics in the colour in which the case's box shines when it opens.</summary>
    [Authored] Graphic[] tintWithGachaBox = [];
    /// <summary>The picture of coins or gems. Shown instead of a box.</summary>
    [Authored] DynamicContextImage? icon = null;
    [Authored] CardElement? cardForCase = null;
    [Authored] Image? progressBar = null;
    /// <summary>The progress towards a full case. Hidden for coins and gems, which are paid out at once.</summary>
    [Authored] SceneObject? progress = null;
    [Authored] CaseInventoryListState? state = null;
    /// <summary>Where the case's next song becomes available.</summary>
    [Authored] CaseUnlockDetailsElement? unlockDetails = null;

    public CaseTemplate? CaseTemplate { get; private set; }

    public void Setup(CaseTemplate caseTemplate) =>
        Setup(caseTemplate, userCases.GetCardCountForCase(caseTemplate), userCases.GetLastSeenCardCountRequiredToOpenCase(caseTemplate));

    public void Setup(CaseTemplate caseTemplate, int count, int required)
    {
        CaseTemplate = caseTemplate;
        if (state) state.Show(casesSystem.GetCaseStateForUI(caseTemplate));
        if (caseName) caseName.SetLoc(caseTemplate.displayNameLoc);
        if (cardForCase)
        {
            cardForCase.Object.Active = caseTemplate.card != null;
            cardForCase.Setup(caseTemplate.card);
        }

        var box = caseTemplate.gachaBoxToGenerate;
        if (gachaBox)
        {
            gachaBox.Object.Active = box != null;
            gachaBox.Setup(box);
        }
        if (boxLight) boxLight.Setup(box);

        // If the box has no look of its own, it opens with the standard box's look.
        var look = (box?.boxOpeningVisualRef ?? gameConfig.GachaBoxSettings.StandardGachaBox?.boxOpeningVisualRef)?.OpeningVisual;
        var shine = look == null ? Color.White : ColourUtils.ToColour(look.Tint2);
        foreach (var graphic in tintWithGachaBox) graphic.Color = shine with { A = graphic.Color.A };

        if (icon) icon.SetImage(box == null ? caseTemplate.card?.texture : null);
        if (progress) progress.Active = caseTemplate.card?.currency == null;
        if (unlockDetails) unlockDetails.Setup(casesSystem.GetAllUnlockData(caseTemplate)?.FirstLockedSongAvailableForUI);
        SetCount(count, required);
    }

    public void SetCount(int count, int required, bool animateBar = false)
    {
        if (counter) counter.SetLoc(count);
        if (countRequired) countRequired.SetLoc(required);
        if (counterAndRequiredCombination)
            counterAndRequiredCombination.SetLoc(CaseTemplate?.card?.currency != null
                ? TamberLang.GetTranslator("case-element-counter").Bind("counter", count)
                : TamberLang.GetTranslator("case-element-counter-and-required").Bind("counter", count).Bind("required", required));
        if (!progressBar) return;
        var fill = required < 1 ? 0 : Math.Clamp((float)count / required, 0, 1);
        Tweens.KillAll(progressBar);
        // If the case holds less than before, it has become full in between, so the bar starts from 0.
        if (!animateBar || fill < progressBar.FillAmount) progressBar.FillAmount = animateBar ? 0 : fill;
        if (animateBar) Tweens.To(() => progressBar.FillAmount, value => progressBar.FillAmount = value, fill, 0.1f).SetOwner(progressBar);
    }
}
