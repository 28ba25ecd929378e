using System.Collections;

namespace Kestrine.Screens.Boxes;

/// <summary>The player's cases: first those that take cards now, then those that wait behind a venue's door.</summary>
public sealed class CaseInventoryDialog : UIDialog
{
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] UIButton[] closeButtons = [];
    [Authored] CaseInventoryListElement elementPrefab = null!;
    [Authored] UIRect canAddTo = null!, locked = null!;

    readonly List<CaseInventoryListElement> elements = [];

    [Inject]
    void Listen()
    {
        elementPrefab.Object.Active = false;
        closeButtons.TryAddListener(() =>
        {
            if (CanClose()) Close();
        });
    }

    protected override IEnumerator TransitionIn()
    {
        Fill();
        return base.TransitionIn();
    }

    void Fill()
    {
        foreach (var element in elements) element.Object.Destroy();
        elements.Clear();
        // What is paid out at once needs no case.
        foreach (var caseTemplate in gameConfig!.CaseSettings.allCardBoxes.Where(static entry => entry.gachaBoxToGenerate != null))
        {
            var data = casesSystem.GetAllUnlockData(caseTemplate);
            if (data is not { CaseStateForUI: CasesSystem.CaseStateUI.CanAdd } && data?.FirstLockedSongAvailableForUI == null) continue;
            var element = vantorFactory.InstantiateFromPrefab(elementPrefab, data.CaseStateForUI == CasesSystem.CaseStateUI.CanAdd ? canAddTo.Object : locked.Object)!;
            element.Object.Active = true;
            element.Setup(caseTemplate, data);
            elements.Add(element);
        }
    }
}

/// <summary>One case. A tap shows which songs can be in it.</summary>
public sealed class CaseInventoryListElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    [Authored] CaseElement caseElement = null!;
    [Authored] UIButton infoButton = null!;
    [Authored] SceneObject lockedLook = null!;
    [Authored] TamberText unlocksAtStars = null!;

    public void Setup(CaseTemplate caseTemplate, CasesSystem.CaseUnlockData data)
    {
        caseElement.Setup(caseTemplate);
        infoButton.AddListener(() => coroutineRunner.StartCoroutine(screenManager.ShowDialog<CaseSongInfoDialog>(dialog => dialog.Setup(caseTemplate))));
        lockedLook.Active = data.CaseStateForUI != CasesSystem.CaseStateUI.CanAdd;
        unlocksAtStars.SetLoc(data.FirstLockedSongAvailableForUI?.StarsRequired ?? 0);
    }
}
