namespace Kestrine.Rules.Seasons;

/// <summary>The player's season: which one runs, how far they are in it, and what they may claim.</summary>
public sealed class UserSeasons(MyProfileTO profileTO)
{
    public PlayerSeasonsTO Data { get; } = profileTO.seasons ??= new(profileTO.Root);

    // empty yet: the season's owner fills these in
    public LiveOpsSeasonTemplate? ActiveSeason => null;
    public bool HasActiveSeason => ActiveSeason != null;
    public TimeSpan ActiveSeasonTimeLeft => default;
    public LiveOpsSeasonTemplate? FindSeasonNow() => null;
    public bool ShouldChangeSeasonNow() => false;
    public int LevelIndex => Data.levelIndex;
    public int SeasonPoints => 0;
    public bool PremiumPassActive => Data.season != null && Data.premiumPassActive;
    public CurrencyDefinition? SeasonPointsCurrency => null;
    public void PopulateBasicSeasonAnalytics(MorvicAnalyticEvent evt) { }
    public LiveOpsSeasonLevel? GetLevelAtIndex(int index) => null;
    public void PopulateFullBalanceSeasonAnalytics(MorvicAnalyticEvent evt) { }
}
