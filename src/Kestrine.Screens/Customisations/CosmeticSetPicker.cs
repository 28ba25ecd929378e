using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Customisations;

/// <param name="TitleLoc">The title above the set's items.</param>
public readonly record struct CosmeticSet(uint Id, Translation? TitleLoc, int SortOrder);

/// <summary>Shows cosmetic items in their sets: those that the player has, and those that can still be won.</summary>
public abstract class CosmeticSetPicker<T> : CosmeticsPicker where T : TesselItem
{
    [Inject] protected readonly UserSeasons userSeasons = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;

    [Authored] CosmeticSetGroup? groupPrefab = null;
    /// <summary>Allows only one selected item on the whole page, since only one item can be worn at a time.</summary>
    [Authored] ToggleGroup? toggleGroup = null;
    /// <summary>The player's card, for a page that has no such card above it.</summary>
    [Authored] ProfileElement? playerProfileElement = null;

    readonly List<CosmeticSetGroup> spawnedGroups = [];
    /// <summary>The item that was just won, still shown as locked. Meanwhile no item can be put on.</summary>
    protected T? Unlocking { get; private set; }
    readonly List<(T Item, CosmeticElement Element)> spawnedElements = [];

    /// <summary>Returns the items to show. The list may contain an item twice.</summary>
    protected abstract IEnumerable<T?> FindItems();
    protected abstract IEnumerable<CosmeticSet> Sets { get; }
    protected abstract uint? GetSet(T item);
    protected abstract string GetLabel(T item);
    protected abstract bool IsUnlocked(T item);
    /// <summary>Whether a tap puts an item on. Otherwise it only shows what the item can do.</summary>
    protected virtual bool CanBeWorn => true;
    protected virtual bool IsWorn(T item) => false;
    protected abstract RoosterQuery GetNewRoosterQuery(T item);
    protected abstract void Show(CosmeticElement element, T item);
    protected virtual void Select(T item) { }
    /// <summary>The bubble that says how to win a locked item when it is tapped.</summary>
    protected abstract BaseActionTemplate? LockedBubble { get; }

    [Inject]
    void HidePrefab() => GameObjectUtils.SetActiveIfExists(groupPrefab, false);

    /// <summary>Shows the page as it was before the player won this item.</summary>
    public void ShowUnlocking(T item)
    {
        Unlocking = item;
        Clear();
        Populate();
    }

    public CosmeticElement? GetElement(T item) => spawnedElements.Find(spawned => spawned.Item == item).Element;

    protected override object? Offers => userSeasons.ActiveSeason;

    protected override void Populate()
    {
        if (playerProfileElement) playerProfileElement.Setup(socialPlayers.User);
        var items = FindItems().Append(Unlocking).OfType<T>().Distinct().ToLookup(GetSet);
        foreach (var set in Sets.OrderBy(static set => set.SortOrder))
            if (items[set.Id].OrderBy(GetLabel, StringComparer.CurrentCultureIgnoreCase).ToList() is { Count: > 0 } ofSet)
                AddGroup(set, ofSet);
    }

    void AddGroup(CosmeticSet set, List<T> items)
    {
        if (!groupPrefab) return;
        var group = vantorFactory.InstantiateFromPrefab(groupPrefab, groupPrefab.Object.Parent)!;
        spawnedGroups.Add(group);
        group.Object.Active = true;
        group.SetTitle(set.TitleLoc);

        foreach (var item in items)
        {
            if (group.AddElement() is not { } element) return;
            spawnedElements.Add((item, element));
            Show(element, item);
            element.Setup(GetLabel(item), toggleGroup, IsWorn(item), () =>
            {
                Select(item);
                if (item != Unlocking) UpdateState(item, element);
            }, lockedTapped: () => HandleLockedPressed(element));

            // While an item is being unlocked, no item can be put on. Locked items can still be tapped, to see how to win them.
            if (Unlocking != null && CanBeWorn && (item == Unlocking || IsUnlocked(item))) element.ShowOnly();
            UpdateState(item, element);
        }
    }

    void HandleLockedPressed(CosmeticElement element)
    {
        if (LockedBubble is not ShowTutorialPopupAction action) return;
        vantorFactory.InstantiateUIScreen<TutorialPopupBubbleUi>(action.prefab, ScreenLayer.Dialog, bubble =>
        {
            if (!bubble) return;
            bubble.Setup(action, onComplete: null);
            bubble.Track(action, element ? element.Object : null);
            bubble.Enter();
        });
    }

    void UpdateState(T item, CosmeticElement element)
    {
        var isUnlocked = IsUnlocked(item) && item != Unlocking;
        element.SetState(isLocked: !isUnlocked, isNew: isUnlocked && roostersClient.Contains(GetNewRoosterQuery(item)));
    }

    protected override void UpdateSpawnedElements()
    {
        foreach (var (item, element) in spawnedElements) UpdateState(item, element);
    }

    protected override void Clear()
    {
        foreach (var group in spawnedGroups) group.Object.Destroy();
        spawnedGroups.Clear();
        spawnedElements.Clear();
    }
}
