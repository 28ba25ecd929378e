using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Customisations;

/// <summary>
/// A page of cosmetic items. It is built when it is first opened, and rebuilt only after changes, since it contains hundreds of pictures.
/// </summary>
public abstract class CosmeticsPicker : UIElement
{
    [Inject] protected readonly VantorFactory vantorFactory = null!;
    [Inject] protected readonly FeatureFlags featureFlags = null!;
    [Inject] protected readonly IMorvicClient morvicClient = null!;
    [Inject] protected readonly UserRoostersClient roostersClient = null!;

    int shownHash;
    object? shownOffers;

    /// <summary>Finds all new items on this page.</summary>
    public abstract RoosterQuery NewItems { get; }
    /// <summary>A hash of what the player owns and wears.</summary>
    protected abstract int OwnedHash { get; }
    /// <summary>The source of the items that can still be won, such as the season. The page is rebuilt when it changes.</summary>
    protected virtual object? Offers => null;
    /// <summary>Whether the page releases its pictures as soon as another page opens.</summary>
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
        // Changes that the player has made on this page are shown already, so the page needn't be rebuilt for them.
        else if (shownHash != 0) shownHash = GetDataHashCode();
    }

    /// <summary>Returns a hash of what the page shows. If it is 0, the page is rebuilt each time it is opened.</summary>
    int GetDataHashCode() => featureFlags.CosmeticsRefreshHashCodeEnabled ? new HashBuilder().AddInt(OwnedHash) : 0;

    /// <summary>Scrolls down the whole page, to show everything on it.</summary>
    public IEnumerator ScrollTabToBottom() =>
        Object.GetInChildren<ScrollView>(includeInactive: true) is { } page && page
            ? UIUtils.SmoothScrollRect(page) : Enumerable.Empty<object>().GetEnumerator();

    public virtual void MarkRoostersSeen() => roostersClient.SetSeen(NewItems);
}
