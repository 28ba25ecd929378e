/*
 * Grants profile icons through UserProfileIcons and writes the selected one to UserPlayerVisuals.
 * Session start adds the starting icons and then fills an empty selection from the owned ones.
 * Rewards are unlocked with an optional transaction step and a rooster, while an explicit choice
 * also dispatches an event.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives profile pictures, and makes sure that every player has one selected.</summary>
public sealed class ProfileIconsSystem
{
    [Inject] readonly LiveOpsProfileIconConfig config = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly UserProfileIcons userProfileIcons = null!;
    [Inject] readonly UserPlayerVisuals visuals = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public LiveOpsProfileIconTemplate? CurrentIcon => visuals.ProfileIcon;

    public void Cmd_OnSessionStarted() => Cmd_EnsureIconSet();

    public void Cmd_EnsureIconSet()
    {
        // Must come first, so that a player who owns nothing yet has the starting icons to choose
        // from.
        Cmd_EnsureStartingIconsOwned();
        if (CurrentIcon == null && ChooseUnlockedProfileIcon() is { } icon) visuals.Cmd_SetProfileIcon(icon);
    }

    public void Cmd_EnsureStartingIconsOwned()
    {
        // Missing settings count as an empty list, and icons already owned are skipped by the add.
        foreach (var icon in config.ProfileIconSettings?.startingProfileIcons ?? []) userProfileIcons.Cmd_AddUnlockedProfileIcon(icon);
    }

    public LiveOpsProfileIconTemplate? ChooseUnlockedProfileIcon() =>
        userProfileIcons.UnlockedProfileIconTemplates.ChooseFor(basicInfo.Clide);

    public void Cmd_SetProfileIcon(LiveOpsProfileIconTemplate? profileIcon)
    {
        // Null keeps the current icon and dispatches nothing, so callers can pass the result of
        // ChooseUnlockedProfileIcon directly.
        if (profileIcon == null) return;
        visuals.Cmd_SetProfileIcon(profileIcon);
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    public void Cmd_UnlockProfileIcon(
        LiveOpsProfileIconTemplate profileIconTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        transaction?.AddStep(new ProfileIconUnlockedTransactionStep(config.Root, profileIconTemplate.id), parentStep, rewardSource);
        userProfileIcons.Cmd_AddUnlockedProfileIcon(profileIconTemplate);
        roosters.Cmd_Add(UserProfileIcons.GetNewRoosterQueryFor(profileIconTemplate));
    }
}
