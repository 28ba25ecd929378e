/*
 * Script steps that fill the slots, start their countdowns and open their boxes. Setup keeps the
 * parsed values, and the action evaluates them when the step runs. The steps that open a box pass
 * a lambda to SlotStep.Open, which finds the slot, calls the opener and waits for its callback.
 * The others change the game by a command or a cheat, and then call Refresh.
 */
using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Screens.Boxes;

namespace Kestrine.Automation.GameSteps;

/// <summary>A step for one of the record boxes' slots, counted from 0.</summary>
public abstract class SlotStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    /// <summary>
    /// Set only by ReadSlot. A step that doesn't call it in Setup, such as those that give boxes,
    /// can't use FindSlot or Open.
    /// </summary>
    ITrialwickValue slotIndexValue = null!;

    protected void ReadSlot(ValueContext context) => slotIndexValue = ReadValue(context);

    protected CampaignGachaBoxSlotTemplate FindSlot()
    {
        var index = slotIndexValue.GetIntValue();
        // ElementAtOrDefault returns null for a negative index as well as for one past the end, so
        // both end in the exception with the index in its message.
        return resolver.Need<GameConfig>().CampaignGachaBoxSlots.ElementAtOrDefault(index)
            ?? throw new ArgumentException($"Can't find slot {index}.");
    }

    /// <summary>
    /// Opens a box, and waits until its animation is over. The script has to press the buttons that appear meanwhile, with a callback for
    /// example.
    /// </summary>
    protected IEnumerator Open(Action<CampaignGachaBoxOpener, CampaignGachaBoxSlotTemplate, Action> open)
    {
        var slot = FindSlot();
        var slots = resolver.Need<CampaignGachaBoxesSystem>();
        var isOver = false;
        // Remembered before the opener runs, since the comparison below is the only sign of
        // whether the box was opened.
        var box = slots.GetGachaBox(slot);
        open(resolver.Need<CampaignGachaBoxOpener>(), slot, () => isOver = true);
        // Only the opener's callback ends this wait, so a new lambda has to pass whenOver on.
        yield return WaitUntil(() => isOver);
        // The same box as before means that nothing was opened. If both are null, the slot was
        // empty from the start.
        if (slots.GetGachaBox(slot) == box)
            LogError(box == null ? "There is no box in that slot" : "The box in that slot can't be opened now");
    }

    /// <summary>
    /// Tells the screen to show the slots anew, since commands and cheats here don't go through the
    /// opener.
    /// </summary>
    protected void Refresh() => resolver.Need<Signal<RefreshCampaignGachaBoxVisuals>>().Dispatch(default);
}

/// <summary>
/// Sends the command directly and doesn't wait for anything, unlike the steps that go through Open.
/// </summary>
public sealed class StartSlotCountdownStep : SlotStep<Start_slot_countdown_stepContext>
{
    protected override void Setup(Start_slot_countdown_stepContext context) => ReadSlot(context.value());

    protected override void RunAction()
    {
        var slot = FindSlot();
        Command(new StartCountdownOnCampaignGachaBox_MorvicAudit(slot.Root) { slotTemplate = slot });
        Refresh();
    }
}

public sealed class SkipSlotCountdownStep : SlotStep<Skip_slot_countdown_stepContext>
{
    protected override void Setup(Skip_slot_countdown_stepContext context) => ReadSlot(context.value());
    protected override IEnumerator? RunCoroutineAction() => Open(static (opener, slot, whenOver) => opener.SkipOpening(slot, whenOver));
}

public sealed class ForceOpenSlotStep : SlotStep<Force_open_slot_stepContext>
{
    protected override void Setup(Force_open_slot_stepContext context) => ReadSlot(context.value());
    protected override IEnumerator? RunCoroutineAction() => Open(static (opener, slot, whenOver) => opener.ForceOpenSlot(slot, whenOver));
}

public sealed class OpenSlotStep : SlotStep<Open_slot_stepContext>
{
    protected override void Setup(Open_slot_stepContext context) => ReadSlot(context.value());
    protected override IEnumerator? RunCoroutineAction() => Open(static (opener, slot, whenOver) => opener.StartOpening(slot, whenOver));
}

/// <summary>Fills slots until the given number of them hold a box.</summary>
public sealed class GivenCasesStep : SlotStep<Give_cases_stepContext>
{
    ITrialwickValue numCasesValue = null!;

    protected override void Setup(Give_cases_stepContext context) => numCasesValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var wanted = numCasesValue.GetIntValue();
        var slots = resolver.Need<CampaignGachaBoxesSystem>();
        Log($"Giving {wanted} cases.");
        // Fills one slot per round and counts again. With 1 full slot and 3 wanted, two rounds
        // that each fill a slot end the loop; if enough are full already, nothing is given or
        // taken away.
        while (CountFull() is var full && full < wanted)
        {
            var next = slots.GetNextActiveSlot();
            // Without a next slot the amount is 0, so the count can't be expected to rise and the
            // check below reports it.
            var missing = next == null ? 0 : slots.GetAmountRequired(next.template);
            gameUtils.Cheat(_ => resolver.Need<ICheatUtils>().GiveCurrencyForCampaignBox(missing));
            // Goes on only if the last cheat filled a slot. Otherwise the loop would repeat the
            // same attempt for ever.
            if (CountFull() > full) continue;
            LogError($"Only {full} slots can be filled, not {wanted}");
            break;
        }
        Refresh();

        int CountFull() => slots.GetActiveSlots().Count(CampaignGachaBoxesSystem.SlotHasGachaBox);
    }
}

/// <summary>Puts a certain box into a slot, or into the first free slot if none is given.</summary>
public sealed class GivenSpecificCaseStep : SlotStep<Give_specific_case_stepContext>
{
    ITrialwickValue boxIdLabelValue = null!;
    /// <summary>
    /// Null if the script names no slot.
    /// </summary>
    ITrialwickValue? slotValue;

    protected override void Setup(Give_specific_case_stepContext context)
    {
        boxIdLabelValue = ReadValue(context.value());
        slotValue = context.in_slot_substep() is { } slot ? ReadValue(slot.value()) : null;
    }

    protected override void RunAction()
    {
        var label = boxIdLabelValue.GetStringValue();
        // The cheat takes -1 as "no certain slot", which is also what the log shows then.
        var slot = slotValue?.GetIntValue() ?? -1;
        // The label has to match exactly, including upper and lower case. An unknown one ends the
        // step before the cheat.
        if (Array.Find(resolver.Need<GameConfig>().GachaBoxTemplates, each => each.idLabel == label) is not { } box)
        {
            LogError($"Can't find box {label}.");
            return;
        }
        Log($"Placing {label} in slot {slot}.");
        gameUtils.Cheat(CheatType.ForceGachaBox, (int)box.id, slot);
        Refresh();
    }
}
