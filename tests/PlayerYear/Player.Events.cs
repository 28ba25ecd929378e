/*
 * Keeps the season and timed events up to date and wins their rewards with the same commands that
 * the screens would send. Visit runs FollowEvents at its start and after each song, before
 * TakeWhatIsReady calls CollectFromEvents, so claims see the current season and events. PlaySong
 * asks ChooseEventSong for a song, which may join a showdown on the way. The methods need a
 * started game, since they read its state from the device's services.
 */
namespace PlayerYear;

// How the player takes part in seasons and events.
public sealed partial class Player
{
    void FollowEvents()
    {
        var seasons = Device.Get<UserSeasons>();
        if (seasons.ShouldChangeSeasonNow())
        {
            // Must be read before the command changes the season. LevelIndex counts from zero, so
            // index 11 is stored as 12 levels, and CompareOffers values at least that many levels
            // of the next pass.
            if (seasons.HasActiveSeason) lastSeasonsLevel = seasons.LevelIndex + 1;
            Device.Do(new Season_UpdateSeason_MorvicAudit(Root));
            Diary.Seasons++;
        }
        var events = Device.Get<UserLiveOpsEvents>();
        // The list is copied first, since ending an event would otherwise happen while
        // ActiveEvents is still being read.
        foreach (var over in events.ActiveEvents.Where(liveOpsEvent => liveOpsEvent.CanEndEventNow()).ToList())
            Device.Do(new LiveOpsEvent_End_MorvicAudit(Root) { eventToEnd = over.BaseTemplate });
        // An event that the player already has is skipped, and so is one whose remaining time
        // isn't longer than the minimum of its type.
        foreach (var (template, _, end) in Device.Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Device.GameTime))
            if (events.Find(template) == null && end - Device.GameTime > Device.Get<LiveOpsEventTypesMapping>()
                .GetFromTemplate(template)!.GetMinTimeRequiredToStartEvent(template))
                Device.Do(new LiveOpsEvent_Start_MorvicAudit(Root) { eventToStart = template });
    }

    /// <summary>
    /// Returns a song to play for an event, or null if no event needs one. The daily shuffle comes first, then a showdown, then the
    /// weekend's tour.
    /// </summary>
    (BeatmapTemplate Song, BaseLiveOpsEventTemplate? Event)? ChooseEventSong()
    {
        var events = Device.Get<UserLiveOpsEvents>();
        if (events.FindAnyTyped<LiveOpsSongShuffleEvent>() is { } mix && mix.CanPlayMore() && mix.SongChoices.Count > 0)
            return (mix.SongChoices[chance.Next(mix.SongChoices.Count)], mix.Template);
        // Join is only tried when no more plays are left, and it sends a request, so merely
        // looking for a song can change the profile.
        if (events.FindAnyTyped<LiveOpsLeaderboardEvent>() is { } showdown && (showdown.CanPlayMore() || Join(showdown))
            && showdown.LeaderboardBeatmap is { } song)
            return (song, showdown.Template);
        if (events.FindAnyTyped<LiveOpsTotaliserEvent>() is { IsTotaliserComplete: false } weekend
            && weekend.GetPlayableBeatmaps() is { Count: > 0 } songs)
            return (songs[chance.Next(songs.Count)], weekend.Template);
        return null;
    }

    bool Join(LiveOpsLeaderboardEvent showdown)
    {
        if (showdown.InAnActiveLeaderboard || showdown.LeaderboardSegmentIndex == showdown.GetSegmentIndexNow()
            || Device.GameTime > showdown.EventEndTime) return false;
        // Takes the first song of the present segment that the player owns. Without one, no
        // request is sent and ChooseEventSong goes on to the weekend's tour.
        var owned = showdown.GetSegmentNow()!.beatmaps.FirstOrDefault(set => Device.Get<UserBeatmaps>().IsOwned(set.beatmap))?.beatmap;
        if (owned == null) return false;
        Device.Request(new JoinShowdown_MorvicRpcReq(Root) { game = showdown.Template, beatmap = owned });
        return true;
    }

    void CollectFromEvents()
    {
        var seasons = Device.Get<UserSeasons>();
        foreach (var level in seasons.GetAllClaimableRewards())
        {
            Device.Do(new Season_ClaimLevel_MorvicAudit(
                Root) { levelIndex = level.LevelIndex, premiumReward = level.RewardType == UserSeasons.RewardType.Premium });
            LookAtRewards();
        }
        var events = Device.Get<UserLiveOpsEvents>();
        if (events.FindAnyTyped<LiveOpsTotaliserEvent>() is { } weekend)
            foreach (var reward in weekend.GetClaimableRewards())
            {
                Device.Do(
                    new LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit(Root) { game = weekend.Template, rewardIndex = reward });
                LookAtRewards();
            }
        // Only showdown rewards may follow here, since the method ends without a showdown.
        if (events.FindAnyTyped<LiveOpsLeaderboardEvent>() is not { } showdown) return;
        if (showdown.CanEndLeaderboardNow())
        {
            Device.Request(new EndShowdown_MorvicRpcReq(Root) { game = showdown.Template });
            Diary.Showdowns++;
        }
        // Ends because each claim uses up tickets: with 7 tickets and 3 per pull, it claims twice
        // and leaves 1. It runs after the showdown's end, so tickets gained by that are included.
        while (showdown.GachaClaimTicketsLeft >= showdown.TicketsRequiredPerPull)
        {
            Device.Do(new ClaimLeaderboardEventReward_MorvicAudit(Root) { game = showdown.Template });
            LookAtRewards();
        }
    }
}
