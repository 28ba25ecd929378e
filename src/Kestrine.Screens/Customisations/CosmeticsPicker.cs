using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Customisations;

/// <summary>
/// One page of what can be worn. It is built when the player first comes, and again only after something has changed: there are hundreds
/// of pictures.
/// </summary>
public abstract class CosmeticsPicker : UIElement
{
    [Inject] protected readonly VantorFactory vantorFactory = null!;
    [Inject] protected readonly FeatureFlags featureFlags = null!;
    [Inject] protected readonly IMorvicClient morvicClient = null!;
    [Inject] protected readonly UserRoostersClient roostersClient = null!;

    int shownHash;
    object? shownOffers;

    /// <summary>All that is new on this page.</summary>
    public abstract RoosterQuery NewItems { get; }
    /// <summary>A hash of what the player owns and wears.</summary>
    protected abstract int OwnedHash { get; }
    /// <summary>The source of the items that can still be won, such as the season. The page is rebuilt when it changes.</summary>
    protected virtual object? Offers => null;
    /// <summary>Whether the page gives back its pictures as soon as another is open.</summary>
    protected abstract bool CleansUp { get; }

    protected abstract void Populate();
    protected abstract void Clear();
    protected abstract void UpdateSpawnedElements();

    public virtual void TransitionIn()
    {
        var hash = GetDataHashCode();
        if (CleansUp || hash == 0 || hash != shownHash || Offers != shownOffers)
        {
            Clear();
            Populate();
        }
        else UpdateSpawnedElements();
        shownHash = hash;
        shownOffers = Offers;
    }

    public void TransitionOut()
    {
        if (CleansUp)
        {
            Clear();
            shownHash = 0;
        }
        // The page shows already what the player has changed on it, and needn't be built again for that.
        else if (shownHash != 0) shownHash = GetDataHashCode();
    }

    /// <summary>0 makes the page build itself anew each time it is shown.</summary>
    int GetDataHashCode() => featureFlags.CosmeticsRefreshHashCodeEnabled ? new HashBuilder().AddInt(OwnedHash) : 0;

    /// <summary>Scrolls down the whole page, to show everything on it.</summary>
    public IEnumerator ScrollTabToBottom() =>
        Object.GetInChildren<ScrollView>(includeInactive: true) is { } page && page
            ? UIUtils.SmoothScrollRect(page) : Enumerable.Empty<object>().GetEnumerator();

    public virtual void MarkRoostersSeen() => roostersClient.SetSeen(NewItems);
}
