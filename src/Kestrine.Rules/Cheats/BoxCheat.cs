/*
 * Generates a box from a template id, optionally narrows its songs to one, and places it in a
 * campaign slot that counts as filled. Both entry points end in Put, which ignores a null box, so
 * an unknown template id changes nothing.
 */
namespace Kestrine.Rules.Cheats;

/// <summary>Puts a full box into a slot.</summary>
sealed class BoxCheat(
    GameConfig gameConfig, SongConfig songConfig, GachaBoxSystem boxes, CampaignGachaBoxesSystem slots, CasesSystem cases,
    IMorvicEventDispatcher events)
{
    /// <summary>
    /// An index outside the active slots gives null, and Put then looks for the first empty slot. A
    /// valid index overwrites the box already there.
    /// </summary>
    public void Fill(uint templateId, int slotIndex) => Put(Generate(templateId), slots.GetActiveSlots().ElementAtOrDefault(slotIndex));

    public void FillWithBeatmaps(uint templateId, uint beatmapId)
    {
        var box = Generate(templateId);
        if (box?.beatmapSelection != null)
            box.beatmapSelection.beatmaps = [.. songConfig.Beatmaps.Where(beatmap => beatmap.id == beatmapId)];
        Put(box, null);
    }

    GachaBoxTO? Generate(uint templateId) => Array.Find(gameConfig.GachaBoxTemplates, box => box.id == templateId) is { } template
        ? boxes.GenerateGachaBox(template, forceValid: true, boxes.GenerateCampaignGachaBoxSetupProfileInfo()) : null;

    void Put(GachaBoxTO? box, CampaignGachaBoxSlotTO? slot)
    {
        if (box == null) return;
        slot ??= slots.GetActiveSlots().Find(free => !CampaignGachaBoxesSystem.SlotHasGachaBox(free));
        if (slot != null)
        {
            slot.gachaBox = box;
            // Equal amounts make the slot full at once, without any play.
            slot.currentAmount = slot.requiredAmount;
        }
        cases.Cmd_CampaignGachaBoxFilled();
        events.Dispatch(new RefreshCampaignGachaBoxVisuals());
    }
}
