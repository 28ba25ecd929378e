/*
 * Answers the shared picker's questions about profile icons: which ones exist, which set each
 * belongs to, whether it is owned, worn or new, and how it is drawn. The icons come from the
 * settings, the player's unlocked icons and the season rewards. A choice goes out as a command,
 * and the worn icon is read back from the icons system instead of being stored here.
 */
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Customisations;

/// <summary>Pictures that stand beside the player's name.</summary>
public sealed class ProfileIconElements : CosmeticSetPicker<LiveOpsProfileIconTemplate>
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsProfileIconConfig config = null!;
    [Inject] readonly UserProfileIcons userProfileIcons = null!;
    [Inject] readonly ProfileIconsSystem profileIconsSystem = null!;
    [Inject] readonly UserGrades userGrades = null!;

    /// <summary>All stars that the player has.</summary>
    [Authored] GradeSummaryEntry? starEntry = null;

    public override RoosterQuery NewItems => UserProfileIcons.GetAnyNewRoosterWildcardQuery();
    protected override int OwnedHash => userProfileIcons.HashCode();
    protected override bool CleansUp => featureFlags.CleanUpCustomisationProfiles;

    public override void TransitionIn()
    {
        base.TransitionIn();
        if (starEntry) starEntry.Setup(null, userGrades.TotalStarsEarned);
    }

    /// <summary>
    /// Joins three sources, so an icon that the player owns is listed even if the settings leave it
    /// out. Nothing is filtered here: the result can hold nulls, and an icon found in two sources
    /// appears twice.
    /// </summary>
    protected override IEnumerable<LiveOpsProfileIconTemplate?> FindItems() =>
        [.. config.ProfileIconSettings?.iconsToDisplayInCollection ?? [], .. userProfileIcons.UnlockedProfileIconTemplates,
            .. userSeasons.GetAllRewardsOfType<ProfileIconRewardTemplate>().Select(static reward => reward.profileIcon)];

    protected override BaseActionTemplate? LockedBubble => gameConfig.CosmeticSettings.lockedCosmeticBubbleActionEventsAndBox;
    protected override IEnumerable<CosmeticSet> Sets =>
        gameConfig.ProfileIconSets.Select(static set => new CosmeticSet(set.id, set.TitleLoc, set.SortOrder));
    /// <summary>
    /// An icon without a set of its own falls into the default set: if that has id 4, the result is
    /// 4. Null if there is no default either.
    /// </summary>
    protected override uint? GetSet(LiveOpsProfileIconTemplate icon) => (icon.set ?? config.ProfileIconSettings?.defaultSet)?.id;
    protected override string GetLabel(LiveOpsProfileIconTemplate icon) => icon.idLabel;
    protected override bool IsUnlocked(LiveOpsProfileIconTemplate icon) => userProfileIcons.IsProfileIconUnlocked(icon);
    protected override bool IsWorn(LiveOpsProfileIconTemplate icon) => profileIconsSystem.CurrentIcon?.id == icon.id;
    protected override RoosterQuery GetNewRoosterQuery(LiveOpsProfileIconTemplate icon) => UserProfileIcons.GetNewRoosterQueryFor(icon);
    protected override void Show(CosmeticElement element, LiveOpsProfileIconTemplate icon) => element.ShowPicture(icon.icon);

    protected override void Select(LiveOpsProfileIconTemplate icon)
    {
        // Picking the icon that is already worn sends no command.
        if (!IsWorn(icon)) morvicClient.Execute(new SetProfileIcon_MorvicAudit(icon.Root) { profileIcon = icon });
    }
}
