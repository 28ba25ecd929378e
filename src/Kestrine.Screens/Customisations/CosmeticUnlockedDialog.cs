using System.Collections;
using Kestrine.Game.UI.Scrolling;

namespace Kestrine.Screens.Customisations;

/// <summary>Shows the player's page of cosmetic items, on which an item that was just won is unlocked.</summary>
public abstract class CosmeticUnlockedDialog<T> : UIDialog where T : TesselItem
{
    [Authored] CosmeticSetPicker<T> elements = null!;
    [Authored] ScrollView? scrollRect = null;
    [Authored] UIButton[] closeButtons = [];

    CosmeticElement? unlocked;

    [Inject]
    void Listen() => AddExits(closeButtons);

    public void Setup(T item)
    {
        elements.ShowUnlocking(item);
        unlocked = elements.GetElement(item);
    }

    protected override IEnumerator TransitionIn()
    {
        // New rows get their positions with the next layout.
        yield return Unseen(null);
        if (unlocked && scrollRect && scrollRect.Content!.ScreenToLocal(unlocked.Rect.ScreenArea.Center, out var middle))
            scrollRect.NormalizedPosition = new(0, scrollRect.GetVerticalLerpValForCentredChildPosition(middle.Y));
        yield return base.TransitionIn();
        if (unlocked) yield return unlocked.Unlock();
    }
}

public sealed class CallingCardUnlockedDialog : CosmeticUnlockedDialog<CallingCardTemplate>;

public sealed class EmoteUnlockedDialog : CosmeticUnlockedDialog<EmojiTemplate>;
