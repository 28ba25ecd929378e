using System.Globalization;
using Kestrine.Game.Alone;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Showdown;

// The bots in a showdown's room: players whose scores the game simulates.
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

    /// <summary>
    /// Updates the bots' scores to the current time. Rooms that have ended don't need this, since they already contain their bots' scores.
    /// </summary>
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

    /// <summary>
    /// Creates a bot's profile from the id of its account, which contains the bot's number and its template. The profiles are the same in
    /// all rooms that end at the same time.
    /// </summary>
    SocialPlayer CreateBotPlayer(string clide)
    {
        if (botProfileGen == null || botProfileEndTime != leaderboardGame.LeaderboardEndTime)
        {
            botProfileGen = new(nameGen, callingCardsConfig, profileIconConfig, seasonConfig, featureFlags,
                leaderboardGame.LeaderboardEndTime);
            botProfileEndTime = leaderboardGame.LeaderboardEndTime;
        }

        var parts = clide[ShowdownBotSimulation.BOT_CLIDE_PREFIX.Length..].Split('_');
        var profile = socialPlayers.CreateMockPlayer(clide);
        if (parts.Length == 2 && int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out var index)
            && uint.TryParse(parts[1], CultureInfo.InvariantCulture, out var id)
            && Array.Find(gameConfig.ShowdownBots, template => template.id == id) is { } bot)
            botProfileGen.PopulatePlayerTO(profile, bot, index);

        // A bot may by chance have the name of a rival from the league. In this case, it also gets that rival's look.
        if (gameService is LocalRivals rivals && rivals.FindByName(profile.name) is { } rival)
        {
            profile.visuals = rival.visuals;
            profile.totalStars = rival.totalStars;
        }

        return socialPlayers.UpdateOrCreatePlayer(profile);
    }

    public void SetupVisuals(LeagueLeaderboardElement element)
    {
        if (element.Get<SongLeaderboardEvent_LeaderboardRow>() is { } row && row) row.Populate(this, leaderboardGame, element);
    }
}
