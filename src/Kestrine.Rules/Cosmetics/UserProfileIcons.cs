namespace Kestrine.Rules.Cosmetics;

/// <summary>The pictures that the player may wear.</summary>
public sealed class UserProfileIcons(MyProfileTO profileTO) : BaseSubProfile<PlayerProfileIconsTO>(profileTO)
{
    protected override PlayerProfileIconsTO CreateInitialData(TesselRoot root) => new(root);

    public IEnumerable<LiveOpsProfileIconTemplate> UnlockedProfileIconTemplates => Data.owned.Where(icon => icon != null);

    // empty yet
    public void Cmd_AddUnlockedProfileIcon(LiveOpsProfileIconTemplate? template) { }
    public bool IsProfileIconUnlocked(LiveOpsProfileIconTemplate? template) => false;
    public bool DoesProfileIconExist(uint id) => true;
    public bool ResolveProfileIconRemoval() => false;
    public int GetTotalOwnedCount() => Data.owned_id.Count;
    public int HashCode() => 0;
}
