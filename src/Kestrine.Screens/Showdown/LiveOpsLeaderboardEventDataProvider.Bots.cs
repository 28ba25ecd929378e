using System.Globalization;
using Kestrine.Game.Alone;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Showdown;

// The players that the game itself plays.
public sealed partial class LiveOpsLeaderboardEventDataProvider
{
    [Inject] readonly IReadOnlyGameService gameService = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly NameGen nameGen = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly AnimationCurveWeightsCache curveWeights = null!;
    [Inject] readonly LiveOpsCallingCardsConfig callingCardsConfig = null!;
    [Inject] readonly LiveOpsProfileIconConfig profileIconConfig = null!;
    [Inject] readonly LiveOpsSeasonConfig seasonConfig = null!;

    ShowdownBotSimulation? botSimulation;
    BotProfileGen? botProfileGen;
    DateTime botProfileEndTime;

    /// <summary>Lets them do what they have done until now. A room that has ended says itself who was there.</summary>
    public void UpdateBotSimulation()
    {
        if (showdownTO is not { bucket: { } bucket } room
            || room.players.Exists(static entry => ShowdownBotSimulation.IsBotClide(entry.clide))) return;
        if (botSimulation?.EndTime != leaderboardGame.LeaderboardEndTime)
        {
            playersData.RemoveAll(static known => ShowdownBotSimulation.IsBotClide(known.Entry.clide));
            botSimulation = new(gameConfig, seasonConfig, curveWeights);
            botSimulation.Setup(leaderboardGame, bucket,
                (entry, beatmap) =>
                    OnPlayerScoreUpdated(entry.clide, beatmap, ShowdownUtils.GetScore(entry.scores, beatmap), forcedChange: true),
                entry => outOfDate.Dispatch(new(leaderboardGame, entry.clide)));
        }
        botSimulation.ProgressTill(leaderboardGame.LeaderboardEndTime - kestrineTime.Timestamp, room);
        foreach (var entry in botSimulation.AiPlayerEntries)
        {
            if (FindPlayerData(entry.clide) != null) continue;
            GetOrAddPlayerData(entry);
            MarkOutOfDate();
        }
    }

    bool IsSimulated(LiveOpsLeaderboardEventPlayerData known) =>
        botSimulation?.EndTime == leaderboardGame.LeaderboardEndTime && botSimulation.AiPlayerEntries.Contains(known.Entry);

    /// <summary>The same in every room that ends then. Its account says which number it has, and whom it plays.</summary>
    SocialPlayer CreateBotPlayer(string clide)
    {
        if (botProfileGen == null || botProfileEndTime != leaderboardGame.LeaderboardEndTime)
            (botProfileGen, botProfileEndTime) = (new(nameGen, callingCardsConfig, profileIconConfig, seasonConfig, featureFlags,
                leaderboardGame.LeaderboardEndTime), leaderboardGame.LeaderboardEndTime);
        var parts = clide[ShowdownBotSimulation.BOT_CLIDE_PREFIX.Length..].Split('_');
        var profile = socialPlayers.CreateMockPlayer(clide);
        if (parts.Length == 2 && int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out var index)
            && uint.TryParse(parts[1], CultureInfo.InvariantCulture, out var id)
            && Array.Find(gameConfig.ShowdownBots, template => template.id == id) is { } bot)
            botProfileGen.PopulatePlayerTO(profile, bot, index);
        // By chance, some have a name that the league knows: one name has one face.
        if (gameService is LocalRivals rivals && rivals.FindByName(profile.name) is { } rival)
            (profile.visuals, profile.totalStars) = (rival.visuals, rival.totalStars);
        return socialPlayers.UpdateOrCreatePlayer(profile);
    }

    public void SetupVisuals(LeagueLeaderboardElement element)
    {
        if (element.Get<SongLeaderboardEvent_LeaderboardRow>() is { } row && row) row.Populate(this, leaderboardGame, element);
    }
}
