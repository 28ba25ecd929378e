using System.Collections;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// A bot that opens the record boxes in the player's slots, by pressing the slots and the buttons of their dialog. The player gets the
/// price of a box as a gift, just before paying it.
/// </summary>
public abstract class RecordBoxRunner : GameAutoRunner
{
    const double Pause = 1, LookAtDialog = 0.5;

    protected static CampaignGachaBoxesSystem Boxes => Resolve<CampaignGachaBoxesSystem>()!;

    protected static IEnumerator ShortPause() { yield return new WaitSeconds(Pause); }

    protected static void GiveCurrency(CurrencyDefinition currency, int amount) => Resolve<CheatRunner>()!.Run(
        CheatType.Currency, amount, longValue1: currency.id);

    protected IEnumerator WaitForAllCampaignBoxDialogsToClose()
    {
        yield return WaitUntilScreenInactive<CampaignGachaBoxSlotDialog>();
        yield return WaitUntilScreenInactive<OpenCaseFlow>();
    }

    /// <summary>Opens the boxes in all slots. The first one is opened last, since its countdown runs meanwhile.</summary>
    protected IEnumerator OpenAllSlots()
    {
        var slots = Boxes.GetActiveSlots().ToArray();
        var first = Array.FindIndex(slots, static slot => Boxes.GetGachaBox(slot.template) != null);
        if (first < 0) yield break;
        if (Boxes.CanCountdownBegin(slots[first].template))
        {
            yield return StartCampaignBoxCountdown(slots[first].template!);
            yield return ShortPause();
        }
        foreach (var slot in slots.Skip(first + 1).Append(slots[first]))
        {
            if (slot.gachaBox == null) continue;
            yield return OpenCampaignBoxAnyWayPossible(slot.template!);
            yield return ShortPause();
        }
    }

    protected IEnumerator OpenCampaignBoxAnyWayPossible(CampaignGachaBoxSlotTemplate slot)
    {
        yield return WaitForAllCampaignBoxDialogsToClose();
        if (Boxes.CanSlotBeForceOpened(slot)) yield return ForceCampaignGachaBoxOpen(slot);
        else if (Boxes.CanCountdownBegin(slot))
        {
            yield return StartCampaignBoxCountdown(slot);
            yield return SkipCampaignGachaBoxCountdown(slot);
        }
        else if (Boxes.IsCountingDown(slot)) yield return SkipCampaignGachaBoxCountdown(slot);
        if (Boxes.CanBeClaimed(slot)) yield return OpenClaimableCampaignGachaBox(slot);
        yield return ShortPause();
    }

    protected virtual IEnumerator StartCampaignBoxCountdown(CampaignGachaBoxSlotTemplate slot)
    {
        yield return WaitForAllCampaignBoxDialogsToClose();
        // The countdown may have begun by itself.
        if (Boxes.CanCountdownBegin(slot)) yield return Boxes.IsAutoQueueEnabled() ? Press(slot) : PressInDialog(slot, "Go");
    }

    protected IEnumerator ForceCampaignGachaBoxOpen(CampaignGachaBoxSlotTemplate slot) => Pay(slot, Boxes.GetAmountToForceOpen(slot));

    protected IEnumerator SkipCampaignGachaBoxCountdown(CampaignGachaBoxSlotTemplate slot) =>
        // Boxes count down one after another. Only the price of the first one depends on the remaining time.
        Pay(slot, Boxes.IsFirstInCountingDownQueue(slot)
            ? Boxes.GetAmountToSkip(slot, Resolve<IMorvicTime>()!.ExecutionTimestamp) : Boxes.GetAmountToForceOpen(slot));

    IEnumerator Pay(CampaignGachaBoxSlotTemplate slot, CampaignGachaBoxesSystem.AmountToSkipResult price)
    {
        // There is no price if the countdown has ended, or if another box's countdown has to end first.
        if (price is not { Currency: { } currency } || !price.IsSuccess()) yield break;
        GiveCurrency(currency, price.Amount);
        yield return PressInDialog(slot, "Pay");
        yield return LookAtBox();
    }

    protected IEnumerator OpenClaimableCampaignGachaBox(CampaignGachaBoxSlotTemplate slot)
    {
        yield return Press(slot);
        yield return LookAtBox();
    }

    /// <summary>Waits until the box's opening sequence has appeared, and has closed again.</summary>
    protected virtual IEnumerator LookAtBox()
    {
        yield return WaitUntilScreenActive<OpenCaseFlow>(30);
        yield return WaitUntilScreenInactive<OpenCaseFlow>();
    }

    IEnumerator PressInDialog(CampaignGachaBoxSlotTemplate slot, string button)
    {
        // The press is repeated, since a popup on the home screen may have taken it. If the box's countdown has ended in the meantime, the
        // press opens the box at once.
        for (var end = Time.Now + Patience; FindOpen<CampaignGachaBoxSlotDialog>() == null && Time.Now < end; end += Covered)
        {
            yield return Press(slot);
            yield return WaitUntilScreenActive<CampaignGachaBoxSlotDialog>(2);
            if (FindOpen<OpenCaseFlow>()) yield break;
        }
        yield return new WaitSeconds(LookAtDialog);
        yield return Press<CampaignGachaBoxSlotDialog>(button);
        yield return WaitUntilScreenInactive<CampaignGachaBoxSlotDialog>();
    }

    /// <summary>Whether the home screen shows the slots, which are hidden from new players at first.</summary>
    public static bool AreSlotsShown => FindIn<PlaySongScreen, CampaignGachaBoxSlotElement>() is { IsActiveAndEnabled: true };

    IEnumerator Press(CampaignGachaBoxSlotTemplate slot) => Press($"The slot of box {slot.id}",
        () => FindIn<PlaySongScreen, CampaignGachaBoxSlotElement>(element => element.SlotTemplate == slot));
}
