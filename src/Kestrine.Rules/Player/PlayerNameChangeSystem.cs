namespace Kestrine.Rules.Player;

/// <summary>Whether the player may take another name, and when again.</summary>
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

    public DateTime GetDateTimeOfNextNameChangeAvailable() => time.Timestamp + GetTimeSpanUntilNextNameChangeAvailable();

    /// <summary>Players who have already paid for a change needn't wait.</summary>
    public TimeSpan GetTimeSpanUntilNextNameChangeAvailable() =>
        nameChangeInfo.LastPlayerNameChangedTime is not { } changed || HasNameChangeCurrency()
        ? TimeSpan.Zero
        : (Settings?.cooldown ?? default) - (time.Timestamp - changed);
}
