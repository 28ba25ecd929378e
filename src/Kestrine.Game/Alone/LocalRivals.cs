using System.Collections;
using System.Globalization;
using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>
/// Answers requests in place of a server, with a hundred rivals who always have the same names, looks and scores. Ranks change only with
/// the player's scores. The rivals nearest to the player replace friends, and stay the same for a session.
/// </summary>
public sealed class LocalRivals(
    GameConfig gameConfig, SongConfig songConfig, LiveOpsCallingCardsConfig callingCardsConfig, LiveOpsProfileIconConfig profileIconConfig,
    LiveOpsSeasonConfig seasonConfig, NameGen nameGen, FeatureFlags featureFlags, AnimationCurveWeightsCache curveWeights,
    GradingSystem gradingSystem, LeaderboardNaming leaderboardNaming, UserBeatmaps userBeatmaps, SocialPlayers socialPlayers,
    ICoroutineRunner coroutineRunner) : IReadOnlyGameService
{
    public const int Count = RivalScores.Count, NearestCount = 10;
    /// <summary>
    /// When the player has beaten all of the nearest rivals, the next session replaces this many of them with better rivals.
    /// </summary>
    const int NearestStep = NearestCount / 2;

    const string ClidePrefix = "rival-";

    /// <summary>The random seed of the rivals' names. With this seed, no two names are the same.</summary>
    static readonly DateTime NameSeed = new(2024, 2, 22, 0, 0, 0, DateTimeKind.Utc);

    readonly record struct Ranked(string Clide, int Score);

    readonly RivalScores scores = new(gameConfig, songConfig, curveWeights, gradingSystem);
    readonly BotProfileGen profiles = new(nameGen, callingCardsConfig, profileIconConfig, seasonConfig, featureFlags, NameSeed);

    TesselRoot Root => gameConfig.Root;
    string UserClide => socialPlayers.User.Clide;

    public bool MakesUpAnswers => true;

    public void Execute<TResp>(RpcType type, TesselItem request, Action<TResp> callback) where TResp : TesselItem =>
        coroutineRunner.StartCoroutine(AnswerInNextFrame(request, answer => callback((TResp)answer)));

    IEnumerator AnswerInNextFrame(TesselItem request, Action<TesselItem> callback)
    {
        yield return null;
        callback(Answer(request));
    }

    public TesselItem Answer(TesselItem request) => request switch
    {
        LeaderboardWithViews_Req page => GetPage(page),
        Leaderboard_Req board => GetBoard(board),
        FriendViews_Req views => GetViews(views),
        Friends_Req => new Friends_Resp(Root),
        RefreshFacebookFriends_Req => new RefreshFacebookFriends_Resp(Root),
        DisconnectFacebookFriends_Req => new DisconnectFacebookFriends_Resp(Root),
        AddFriend_Req => new AddFriend_Resp(Root) { result = AddFriendResult.FriendshipRequested },
        RemoveFriend_Req => new RemoveFriend_Resp(Root),
        Nudge_Req => new Nudge_Resp(Root),
        Share_Req => new Share_Resp(Root),
        SearchPlayersByName_Req search => FindPlayers(search),
        GetNameUid_Req => new GetNameUid_Resp(Root) { nameUid = 123 },
        GetGooglePlayGroupingPersona_Req => new GetGooglePlayGroupingPersona_Resp(Root) { persona = "mock-persona" },
        // Made-up tokens, which no service accepts.
        GetMusicKitDeveloperToken_Req => new GetMusicKitDeveloperToken_Resp(Root)
        {
            developerToken = "mock-developer-token", expiry = Time.UtcNow.AddMinutes(30),
        },
        GetMusicKitAuthentication_Req => new GetMusicKitAuthentication_Resp(Root)
        {
            token = "mock-authentication-token", date = Time.UtcNow.AddMinutes(30),
        },
        SetGooglePlayGroupingToken_Req => new SetGooglePlayGroupingToken_Resp(Root),
        _ => throw new NotSupportedException("Without a server, nobody answers a " + request.GetType().Name),
    };

    LeaderboardWithViews_Resp GetPage(LeaderboardWithViews_Req request)
    {
        var ranking = GetRanking(request.leaderboardName, request.friendsOnly);
        var position = ranking.FindIndex(row => row.Clide == UserClide) + 1;
        return new(Root)
        {
            results = [.. ranking.Skip((int)request.startIndex).Take(request.count)
                .Select(row => new PlayerAndScoreTO(Root) { player = GetPlayer(row.Clide), score = row.Score })],
            playerLeaderboardInfo = new(Root)
            {
                position = position,
                score = position == 0 ? 0 : ranking[position - 1].Score,
                percentile = position == 0 ? 0 : (100 * position + ranking.Count - 1) / ranking.Count,
            },
        };
    }

    Leaderboard_Resp GetBoard(Leaderboard_Req request) => new(Root)
    {
        results = [.. GetRanking(request.leaderboardName, request.friendsOnly).Skip((int)request.startIndex).Take(request.count)
            .Select(row => new ClideAndScoreTO(Root) { player = row.Clide, score = row.Score })],
    };

    FriendViews_Resp GetViews(FriendViews_Req request)
    {
        var known = request.clides.ToLookup(clide => clide == UserClide || TryGetNumber(clide, out _));
        return new(Root) { views = [.. known[true].Select(GetPlayer)], invalidClides = [.. known[false]] };
    }

    /// <summary>Returns four made-up players, whose names are the search text followed by a number.</summary>
    SearchPlayersByName_Resp FindPlayers(SearchPlayersByName_Req search) => new(Root)
    {
        players = [.. Enumerable.Range(0, 4).Select(index =>
        {
            var player = socialPlayers.CreateMockPlayer($"search{index}");
            player.name = $"{search.name}{index}";
            return player;
        })],
    };

    // The ranking

    /// <summary>Returns the rivals with their scores, the best first. The player is only included if they have a score.</summary>
    List<Ranked> GetRanking(string leaderboardName, bool nearestOnly)
    {
        var beatmap = Array.Find(songConfig.Beatmaps, beatmap => leaderboardNaming.GetBeatmapLeaderboardName(beatmap) == leaderboardName);
        int[] reached;
        int own;
        if (beatmap != null)
        {
            reached = scores.GetScores(beatmap);
            own = userBeatmaps.GetOwnedBeatmap(beatmap)?.HighestScore?.absoluteScore ?? 0;
        }
        else
        {
            var type = Enum.GetValues<BeatmapVariantType>().First(type =>
                leaderboardName == leaderboardNaming.GetGlobalLeaderboardName(type)
                    || leaderboardName == leaderboardNaming.GetGlobalFriendLeaderboardName(type));
            reached = scores.GetTotals(type);
            own = userBeatmaps.CalculateTotalSongsScore(type).absoluteScore;
        }

        IEnumerable<int> rivals = ByNearness;
        // Rivals without a score in the song are left out, and the next ones take their places.
        if (beatmap != null) rivals = rivals.Where(number => reached[number] > 0);
        if (nearestOnly) rivals = rivals.Take(NearestCount);

        List<Ranked> ranking =
            [.. rivals.Select(number => new Ranked(ClidePrefix + number.ToString(CultureInfo.InvariantCulture), reached[number]))];
        if (own > 0) ranking.Add(new(UserClide, own));
        return [.. ranking.Where(static row => row.Score > 0).OrderByDescending(static row => row.Score)];
    }

    /// <summary>
    /// Whether the best rival is among the nearest ones. If so, a player who has beaten the nearest rivals has beaten all.
    /// </summary>
    public bool AreStrongestNear
    {
        get
        {
            var totals = scores.GetTotals(BeatmapVariantType.Regular);
            return ByNearness.Take(NearestCount).Contains(Array.IndexOf(totals, totals.Max()));
        }
    }

    /// <summary>The rivals' numbers, starting with those nearest to the player in the league. The order is kept for the session.</summary>
    int[] ByNearness => field ??= SortByNearness();

    int[] SortByNearness()
    {
        var totals = scores.GetTotals(BeatmapVariantType.Regular);
        var own = userBeatmaps.CalculateTotalSongsScore(BeatmapVariantType.Regular).absoluteScore;
        var beaten = totals.Count(total => total < own);
        var first = Math.Clamp((beaten / NearestStep - 1) * NearestStep, 0, Count - NearestCount);
        var middle = first + (NearestCount - 1) / 2f;
        return [.. Enumerable.Range(0, Count).OrderBy(number => totals[number]).Index()
            .OrderBy(rival => Math.Abs(rival.Index - middle)).Select(static rival => rival.Item)];
    }

    /// <summary>Returns a player's medals in songs of one type. The player's data only has the totals of all types.</summary>
    public IReadOnlyList<GradeCountTO> GetMedals(SocialPlayer player, BeatmapVariantType type)
    {
        if (TryGetNumber(player.Clide, out var number)) return CountGrades(scores.GetGrades(number, type));
        List<GradeCountTO> medals = [];
        gradingSystem.CalculateTotalStarsAndMedalsFromSongs(
            userBeatmaps.Songs.Where(IsOfKind), userBeatmaps.DisabledSongs.Where(IsOfKind), medals, out _);
        return medals;

        bool IsOfKind(BeatmapTO owned) => owned.template.GetBeatmapType() == type;
    }

    GradeCountTO[] CountGrades(IEnumerable<Grade> grades) => [.. grades.GroupBy(static grade => grade)
        .Select(group => new GradeCountTO(Root) { grade = group.Key, count = group.Count() })];

    // The rivals' profiles

    static bool TryGetNumber(string clide, out int number)
    {
        number = -1;
        return clide.StartsWith(ClidePrefix, StringComparison.Ordinal)
            && int.TryParse(clide.AsSpan(ClidePrefix.Length), NumberStyles.None, CultureInfo.InvariantCulture, out number)
            && number < Count;
    }

    /// <summary>Returns the rival with this name, or null.</summary>
    public PlayerTO? FindByName(string name)
    {
        var number = Enumerable.Range(0, Count).FirstOrDefault(number => profiles.GetBotName(number) == name, -1);
        return number < 0 ? null : GetPlayer(ClidePrefix + number.ToString(CultureInfo.InvariantCulture));
    }

    PlayerTO GetPlayer(string clide)
    {
        if (!TryGetNumber(clide, out var number)) return socialPlayers.User.Data!;
        PlayerTO player = new(Root) { clide = clide };
        profiles.PopulatePlayerTO(player, new(Root), number);
        // Rivals have played for a long time, so they may wear any card and icon that can be won.
        MorvicRandom random = new(number + 1);
        player.visuals!.callingCard!.template = callingCardsConfig.CallingCards[random.Range(0, callingCardsConfig.CallingCards.Length)];
        player.visuals.profileIcon = profileIconConfig.LiveOpsProfileIcons[random.Range(0, profileIconConfig.LiveOpsProfileIcons.Length)];
        var grades = scores.GetGrades(number).ToList();
        player.grades = CountGrades(grades);
        player.totalStars = grades.Sum(static grade => grade.starsForAchievingGrade);
        return player;
    }
}
