/*
 * Keeps the owned profile icons as a list of templates and a list of ids, with ownership decided
 * by id. The selected icon is held in UserPlayerVisuals, and choosing a replacement is left to
 * ProfileIconsSystem, which in turn reads the owned templates from here.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>The profile pictures that the player owns.</summary>
public sealed class UserProfileIcons(MyProfileTO profileTO) : BaseSubProfile<PlayerProfileIconsTO>(profileTO)
{
    [Inject] readonly LiveOpsProfileIconConfig config = null!;
    [Inject] readonly UserPlayerVisuals visuals = null!;
    [Inject] readonly ProfileIconsSystem profileIconsSystem = null!;
    [Inject] readonly CosmeticRemovalSystem removals = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    protected override PlayerProfileIconsTO CreateInitialData(TesselRoot root) => new(root);

    /// <summary>The player's profile pictures, without those that have left the game.</summary>
    public List<LiveOpsProfileIconTemplate> UnlockedProfileIconTemplates => Data.owned.FindAll(icon => icon != null);

    public static RoosterQuery GetNewRoosterQueryFor(LiveOpsProfileIconTemplate template) =>
        new(UserRoosters.ProfileIcon_Prefix + template.id, false);
    public static RoosterQuery GetAnyNewRoosterWildcardQuery() => new(UserRoosters.ProfileIcon_Prefix, true);

    /// <summary>
    /// Goes by the ids, so icons whose template is null are counted too.
    /// </summary>
    public int GetTotalOwnedCount() => Data.owned_id.Count;
    public bool IsProfileIconUnlocked(LiveOpsProfileIconTemplate? template) => template != null && Data.owned_id.Contains(template.id);
    public bool DoesProfileIconExist(uint id) => config.GetLiveOpsProfileIconById(id) != null;

    public int HashCode()
    {
        HashBuilder hash = new();
        hash.AddUintList(Data.owned_id);
        // Adds the selected icon, so that changing the selection affects the hash even when the
        // owned icons stay the same.
        return hash.AddUintNullable(visuals.ProfileIcon?.id);
    }

    public void Cmd_AddUnlockedProfileIcon(LiveOpsProfileIconTemplate? template)
    {
        if (template == null || IsProfileIconUnlocked(template)) return;
        // Both lists need the entry: the ownership test reads the ids, and the choice of an icon
        // reads the templates.
        Data.owned.Add(template);
        Data.owned_id.Add(template.id);
    }

    /// <summary>Removes icons that have left the game.</summary>
    public bool ResolveProfileIconRemoval()
    {
        var removed = Data.owned_id.FindAll(id => !DoesProfileIconExist(id));
        // Drops null templates before the loop, which may choose a replacement from this list.
        Data.owned = UnlockedProfileIconTemplates;
        foreach (var id in Enumerable.Reverse(removed))
        {
            events.Dispatch(new ProfileIconRemovedEvent(id));
            // Runs only while no icon is selected, so once a replacement is set, later passes
            // leave it alone. If there is nothing to choose, the null is ignored and the selection
            // stays empty.
            if (visuals.ProfileIcon == null) profileIconsSystem.Cmd_SetProfileIcon(profileIconsSystem.ChooseUnlockedProfileIcon());
            removals.Cmd_NoteRemoval("Profile Icon", CosmeticType.ProfileIcon, id);
        }
        // True if at least one owned id was missing from the config.
        return removed.Count > 0;
    }
}
