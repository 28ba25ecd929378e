/*
 * Combines the shop's settings, a feature flag, the player's currencies and the time of the last
 * change. CanChangeName doesn't consider the cooldown, so a caller that needs both answers must
 * also ask IsPlayerNameChangeInCooldown.
 */
namespace Kestrine.Rules.Player;

/// <summary>Determines whether the player may change their name now, and otherwise when they may.</summary>
public sealed class PlayerNameChangeSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly UserPlayerNameChangeInfo nameChangeInfo = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;

    PlayerNameChangeSettings? Settings => gameConfig.ShopSettings.PlayerNameChangeSettings;

    public bool CanChangeName() =>
        Settings is { } settings && requirements.IsRequirementsMet(settings.showRequirement) && featureFlags.PlayerNameChangesAllowed;

    public bool HasNameChangeCurrency() => userCurrencies.CanAfford(Settings?.currency, 1);

    public bool IsPlayerNameChangeInCooldown() => GetTimeSpanUntilNextNameChangeAvailable() > TimeSpan.Zero;

    /// <summary>
    /// The time span isn't cut off at zero. With a cooldown of 7 days, a change 2 days ago gives a
    /// date 5 days ahead, but one 10 days ago gives a date 3 days in the past.
    /// </summary>
    public DateTime GetDateTimeOfNextNameChangeAvailable() => time.Timestamp + GetTimeSpanUntilNextNameChangeAvailable();

    /// <summary>Returns zero for players who have already paid for a change.</summary>
    public TimeSpan GetTimeSpanUntilNextNameChangeAvailable() =>
        nameChangeInfo.LastPlayerNameChangedTime is not { } changed || HasNameChangeCurrency()
        ? TimeSpan.Zero
        : (Settings?.cooldown ?? default) - (time.Timestamp - changed);
}
