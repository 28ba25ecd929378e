namespace Kestrine.Screens.Boxes;

/// <summary>The player's cases, on a screen of their own.</summary>
public sealed class CaseInventoryDialog : UIDialog
{
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => AddExits(closeButtons);
}

/// <summary>
/// Lists first the cases that take cards now, then those that have given all their songs. Below are the cases for which later venues have
/// new songs, sorted by venue.
/// </summary>
public sealed class CaseInventoryList : UIElement
{
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] CaseInventoryListElement elementPrefab = null!;
    [Authored] UIRect canAddTo = null!, laterPrefab = null!;
    [Authored] CaseUnlockDetailsElement? divider = null, dividerWhenOwned = null;
    [Authored] ScrollView? scrollRect = null;

    /// <summary>The cases, with the headings and containers for each venue.</summary>
    readonly List<Component> elements = [];

    [Inject]
    void HidePrefabs()
    {
        laterPrefab.Object.Active = false;
        elementPrefab.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(divider, false);
        GameObjectUtils.SetActiveIfExists(dividerWhenOwned, false);
    }

    public void ScrollToTop()
    {
        if (scrollRect) scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    protected override void OnEnabled() => Setup();

    public void Setup()
    {
        foreach (var element in elements) element.Object.Destroy();
        elements.Clear();

        // Coins and gems have no case, since they are paid out at once.
        var cases = gameConfig.CaseSettings.allCardBoxes.Where(static entry => entry.gachaBoxToGenerate != null).ToLookup(
            entry => casesSystem.GetCaseStateForUI(entry) == CasesSystem.CaseStateUI.CanAdd);
        foreach (var open in cases[true]) Add(open, canAddTo);
        foreach (var won in cases[false])
            if (CaseInventoryListElement.IsWon(casesSystem.GetAllUnlockData(won)!)) Add(won, canAddTo);

        foreach (var later in cases[false].Where(entry => FindUnlock(entry) != null)
            .GroupBy(entry => (
                FindUnlock(entry)!.StarsRequired, IsNew: casesSystem.GetCaseStateForUI(entry) != CasesSystem.CaseStateUI.AllSongsOwned))
            .OrderBy(static group => group.Key))
        {
            var above = later.Key.IsNew ? divider : dividerWhenOwned;
            if (above) AddPart(above).Setup(FindUnlock(later.First()));
            var group = AddPart(laterPrefab);
            foreach (var waiting in later) Add(waiting, group);
        }
    }

    VenueUnlockInfo? FindUnlock(CaseTemplate caseTemplate) => casesSystem.GetAllUnlockData(caseTemplate)?.FirstLockedSongAvailableForUI;

    T AddPart<T>(T prefab) where T : Component
    {
        var part = vantorFactory.InstantiateFromPrefab(prefab, prefab.Object.Parent)!;
        part.Object.Active = true;
        elements.Add(part);
        return part;
    }

    void Add(CaseTemplate caseTemplate, UIRect parent)
    {
        var element = vantorFactory.InstantiateFromPrefab(elementPrefab, parent.Object)!;
        element.Object.Active = true;
        element.Setup(caseTemplate, casesSystem.GetAllUnlockData(caseTemplate)!);
        elements.Add(element);
    }
}

/// <summary>One case. A tap shows which songs can be in it.</summary>
public sealed class CaseInventoryListElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    [Authored] CaseElement? caseElement = null;
    [Authored] UIButton infoButton = null!;
    [Authored] SceneObject? lockedLook = null, waitingLook = null, wonLook = null;
    [Authored] SceneObject[] progress = [];
    [Authored] CaseUnlockDetailsElement[] unlockDetails = [];

    /// <summary>Whether the case has given all its songs, and no venue brings more.</summary>
    public static bool IsWon(CasesSystem.CaseUnlockData data) => data is
    {
        CaseStateForUI: CasesSystem.CaseStateUI.AllSongsOwned, FirstLockedSongAvailableForUI: null, InCurrentRecordBoxAndOwned.Count: > 0,
    };

    /// <summary>Whether the case has given all songs up to the player's venue. It keeps its cards for the songs of later venues.</summary>
    public static bool IsWaiting(CasesSystem.CaseUnlockData data) => data is
    {
        CaseStateForUI: CasesSystem.CaseStateUI.AllSongsOwned, FirstLockedSongAvailableForUI: not null,
    };

    public void Setup(CaseTemplate caseTemplate, CasesSystem.CaseUnlockData data)
    {
        if (caseElement) caseElement.Setup(caseTemplate);
        infoButton.AddListener(
            () => coroutineRunner.StartCoroutine(screenManager.ShowDialog<CaseSongInfoDialog>(dialog => dialog.Setup(caseTemplate))));
        var isWon = IsWon(data);
        var isWaiting = IsWaiting(data);
        GameObjectUtils.SetActiveIfExists(wonLook, isWon);
        GameObjectUtils.SetActiveIfExists(waitingLook, isWaiting);
        GameObjectUtils.SetActiveIfExists(lockedLook, data.CaseStateForUI != CasesSystem.CaseStateUI.CanAdd && !isWon && !isWaiting);
        foreach (var part in progress) part.Active = !isWon;
        foreach (var details in unlockDetails) details.Setup(data.FirstLockedSongAvailableForUI);
    }
}
