/*
 * Keeps a list in Data with one entry per day, oldest first, so that averages can be taken over a
 * recent period. UpdateAdsWatchedAndOfferedList runs at the start of a session and first gives the
 * list its configured length, then adds days. Offers and watched ads are counted in the last
 * entry. AddDay drops the oldest entry for each new one, so the length stays the same. Separate
 * lifetime totals are kept by ad type and don't shrink when days drop out.
 */
namespace Kestrine.Rules.Ads;

// How many ads the player was offered and has watched on each of the last days. Players who watch many may be shown fewer.
public sealed partial class UserVideoAds
{
    public readonly record struct AdDataOverPeriod(int numberOfAdsOffered, int numberOfAdsWatched, int activeSessions);

    /// <summary>Stored in place of a day's numbers if the player didn't log in on that day.</summary>
    public const int NotLoggedIn = -1;

    /// <summary>The numbers of ads watched and offered on each of the last days. The last entry is today's.</summary>
    List<WatchedAdsInfoTO> Days => Data.AdsWatchedAndOfferedOverPeriod;

    public int NumberOfInterstitialAdsWatchedTotal => Data.NumberOfInterstitialAdsWatchedTotal;
    public int NumberOfRewardedAdsWatchedTotal => Data.NumberOfRewardedAdsWatchedTotal;
    /// <summary>
    /// Adds up the two typed totals, so an ad of another type would appear in its day's numbers but
    /// not here.
    /// </summary>
    public int NumberOfAdsWatchedTotal => NumberOfInterstitialAdsWatchedTotal + NumberOfRewardedAdsWatchedTotal;

    /// <summary>
    /// Integer division by the milliseconds in a day gives the same number for all times within one
    /// day, so two indexes differ exactly when a day boundary lies between the times.
    /// </summary>
    public static long GetDayIndex(DateTime date) => date.ToUnixMs() / 86_400_000;

    public void UpdateAdsWatchedAndOfferedList()
    {
        // Must come first, because days are only added to a list that has entries.
        AdjustSizeOfAdsWatchedAndOfferedList();
        FillAdWatchedAndOfferedDataSinceLastLogin();
    }

    public void AdjustSizeOfAdsWatchedAndOfferedList()
    {
        var wanted = gameConfig.VideoAdsSettings.numberOfDaysToSaveWatchedAdData;
        while (Days.Count < wanted) Days.Insert(0, CreateDay(NotLoggedIn));
        // Cuts from the front, as the padding above adds there, so the newest days keep their
        // places at the end.
        Days.RemoveRange(0, Math.Max(0, Days.Count - wanted));
    }

    public void FillAdWatchedAndOfferedDataSinceLastLogin()
    {
        if (Days.Count == 0) return;
        var days = 1L;
        if (CounterIntervalSystem.DateTimeHasValueSet(Data.LastAdOfferedTime)) days = (time.Timestamp - Data.LastAdOfferedTime).Days;
        else Data.LastAdOfferedTime = time.Timestamp;
        // Adds at most as many days as the list can hold.
        for (var i = Math.Min(days, Days.Count); i > 0; i--) AddDay(i == 1 ? 0 : NotLoggedIn);
    }

    public void RolloverDayInAdsWatchedList()
    {
        if (Days.Count > 0) AddDay(0);
    }

    public void Cmd_IncrementAdsOffered()
    {
        // Compares with the previous offer, so it must run before LastAdOfferedTime is
        // overwritten. The new entry then receives this offer.
        if (GetDayIndex(time.Timestamp) != GetDayIndex(Data.LastAdOfferedTime)) RolloverDayInAdsWatchedList();
        if (Days.Count == 0) return;
        Days[^1].numberOfAdsOffered++;
        Data.LastAdOfferedTime = time.Timestamp;
    }

    public void Cmd_IncrementAdsWatched(VideoAdType type)
    {
        // With an empty list nothing is counted at all, not even the lifetime totals.
        if (Days.Count == 0) return;
        Days[^1].numberOfAdsWatched++;
        if (type == VideoAdType.Interstitial)
        {
            Days[^1].numberOfInterstitialAdsWatched++;
            Data.NumberOfInterstitialAdsWatchedTotal++;
        }
        else if (type == VideoAdType.RewardedAd)
        {
            Days[^1].numberOfRewardedAdsWatched++;
            Data.NumberOfRewardedAdsWatchedTotal++;
        }
    }

    /// <param name="dayOffset">0 for a period that ends today.</param>
    public AdDataOverPeriod GetAdDataOverPeriod(int dayDuration, int dayOffset)
    {
        // The offset is cut off the end first. With offers of -1, 3, 0 and 2, a duration of 3 and
        // an offset of 1, the days are -1, 3 and 0. That gives 3 offers and 2 active sessions,
        // since -1 counts as 0 in the sum and is left out of the sessions.
        var days = Days.SkipLast(dayOffset).TakeLast(dayDuration).ToList();
        return new(days.Sum(day => Math.Max(0, day.numberOfAdsOffered)), days.Sum(day => Math.Max(0, day.numberOfAdsWatched)),
            days.Count(day => day.numberOfAdsOffered != NotLoggedIn));
    }

    public float GetAverageNumberOfAdsOfferedOverPeriod(int dayDuration, int dayOffset, AverageType type)
    {
        var data = GetAdDataOverPeriod(dayDuration, dayOffset);
        return CalculateAverageOverPeriod(data.numberOfAdsOffered, dayDuration, data.activeSessions, type);
    }

    public float GetAverageNumberOfAdsWatchedOverPeriod(int dayDuration, int dayOffset, AverageType type)
    {
        var data = GetAdDataOverPeriod(dayDuration, dayOffset);
        return CalculateAverageOverPeriod(data.numberOfAdsWatched, dayDuration, data.activeSessions, type);
    }

    public static float CalculateAverageOverPeriod(int value, int dayDuration, int activeSessions, AverageType type)
    {
        // 6 ads over 3 days with 2 active sessions average 3 per active session, or 2 per day.
        // Without active sessions the full duration is used, and a duration of 0 gives 0.
        var days = type == AverageType.activeSessionAverage && activeSessions > 0 ? activeSessions : dayDuration;
        return days == 0 ? 0 : (float)value / days;
    }

    void AddDay(int numbers)
    {
        Days.RemoveAt(0);
        Days.Add(CreateDay(numbers));
    }

    WatchedAdsInfoTO CreateDay(int numbers) => new(Data.Root)
    {
        numberOfAdsOffered = numbers, numberOfAdsWatched = numbers, numberOfInterstitialAdsWatched = numbers,
        numberOfRewardedAdsWatched = numbers,
    };
}
