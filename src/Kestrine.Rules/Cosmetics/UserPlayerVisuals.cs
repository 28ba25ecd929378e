/*
 * Holds the worn calling card, the profile icon and the premium season in the profile. The setters
 * only store the value, null included; dispatching a change event is left to callers such as
 * ProfileIconsSystem.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>The banner and picture that other players see beside the player's name.</summary>
public sealed class UserPlayerVisuals(MyProfileTO profileTO)
{
    public PlayerVisualsTO Data { get; } = profileTO.playerVisuals ??= new(profileTO.Root);

    public CallingCardTO? CallingCard => Data.callingCard;
    public LiveOpsProfileIconTemplate? ProfileIcon => Data.profileIcon;

    public void Cmd_SetCallingCard(CallingCardTO? callingCard) => Data.callingCard = callingCard;
    public void Cmd_SetProfileIcon(LiveOpsProfileIconTemplate? profileIcon) => Data.profileIcon = profileIcon;
    public void Cmd_SetPremiumSeason(LiveOpsSeasonTemplate? season) => Data.premiumSeason = season;

    /// <summary>
    /// A deep copy, so edits to it don't reach the profile.
    /// </summary>
    public PlayerVisualsTO CloneTO() => (PlayerVisualsTO)Data.DeepCopy();
}
