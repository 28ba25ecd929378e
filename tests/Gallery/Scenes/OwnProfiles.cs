/*
 * Opens the profile dialog over the home screen, once for a new player and once for one with many
 * songs. Build waits for the home screen, calls Enrich, and only then requests the dialog, so the
 * profile opens with the changed data. The richer scene overrides Enrich to unlock songs and
 * invent a varied but repeatable record for each.
 */
using Kestrine.Game.Start;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Play;
using Kestrine.Rules.Player;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;

namespace Gallery.Scenes;

/// <summary>The profile of a player who hasn't played yet.</summary>
public class NewProfile : Home
{
    public override float Duration => 1;

    public override void Build()
    {
        base.Build();
        Await(() => SceneObject.FindAll<PlaySongScreen>()[0].CanClose());
        Enrich(SessionContext.Current!.Container);
        SessionContext.Current.Container.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<ScreenManager>()!
            .RequestDialog<ProfileScreen>();
        Await(() => SceneObject.FindAll<ProfileScreen>() is [var profile, ..] && profile.CanClose());
    }

    protected virtual void Enrich(DiContainer session) { }

    /// <summary>
    /// Sets the scroll position on each call after half a second, so the page stays there for the
    /// rest of the scene.
    /// </summary>
    public override void Update(float time)
    {
        if (time > 0.5f) SceneObject.FindAll<ProfileScreen>()[0].Object.GetAllInChildren<ScrollView>()
            .First(view => view.Name == "Page").NormalizedPosition = default;
    }
}

/// <summary>The profile of a player who has played many songs.</summary>
public sealed class RichProfile : NewProfile
{
    protected override void Enrich(DiContainer session)
    {
        // Marks all tutorials as seen, so that none covers the profile.
        foreach (var flag in Config.GameConfig.FtueFlags.Where(static flag => !flag.PerSessionClientOnly))
            session.Resolve<UserFtueFlags>()!.SetFlag(flag);
        var seasons = session.Resolve<UserSeasons>()!;
        session.Resolve<UserPlayerVisuals>()!.Cmd_SetPremiumSeason(
            seasons.FindSeasonAtTimeWithoutRequirementChecks(seasons.ExecutionTimestampWithOffset));
        session.Resolve<Signal<BasicProfileInfoChangedEvent>>()!.Dispatch(default);
        var beatmaps = session.Resolve<UserBeatmaps>()!;
        var standard = Config.SongConfig.Beatmaps.Where(static song => !song.IsTutorial()
            && song.GetBeatmapType() == BeatmapVariantType.Regular).ToList();
        // Takes up to three songs of each difficulty, so that the profile covers them all.
        var songs = standard.GroupBy(static song => song.GetDifficulty()).SelectMany(static songs => songs.Take(3)).ToList();
        // OfType drops songs without a deluxe version before Take counts, so two are added if that
        // many exist.
        songs.AddRange(standard.Select(session.Resolve<DeluxeBeatmaps>()!.GetDeluxeVersion).OfType<BeatmapTemplate>().Take(2));
        session.Resolve<UserLikedBeatmaps>()!.Data.likedBeatmaps.AddRange(songs.Take(3));
        foreach (var song in songs)
            if (!beatmaps.IsOwned(song)) beatmaps.SubCmd_UnlockSong(song, BeatmapRewardSource.VinylRecordBox, null, null);
        var medals = Config.GameConfig.FrontEndConfig.MedalGrades.ToList();
        // Goes through all songs the player owns, including those from before this method. Medals
        // repeat in turn, so the list of grades must not be empty.
        foreach (var (i, song) in beatmaps.Songs.Index())
        {
            song.HighestGrade = medals[i % medals.Count];
            // The remainder spreads the scores over nine steps from 0.55 to 0.95 without chance:
            // songs 0, 1 and 2 get 0.55, 0.9 and 0.8.
            var score = 0.55 + i * 7 % 9 * 0.05;
            (song.PlayedCount, song.HighestCheckpoint) = (3 + i * 5 % 11, 5);
            song.HighestScore = new(song.Root)
            {
                normalizedScore = score, absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                    score, song.template!.GetDifficulty()!, Config.GameConfig),
            };
        }
        // Comes after the loop, because the next line reads the total of stars that follows from
        // the new grades.
        session.Resolve<UserGrades>()!.Recalculate(null);
        Homecoming.SeeRewards(session, session.Resolve<UserGrades>()!.TotalStarsEarned);
    }
}
