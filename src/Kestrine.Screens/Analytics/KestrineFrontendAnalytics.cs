/*
 * Collects frame rates for five menu tabs, one visit at a time. An app view event that names a tab
 * completes the visit in progress and begins a new one. Update marks the end of the transition and
 * from then on tracks the lowest and highest rate. CompleteVisit adds the visit to its tab's
 * running figures, and also runs when the rhythm game starts to load. Once the game has loaded,
 * SendAnalytics reports and resets all tabs.
 */
using Kestrine.Game.Developer;
using Stage = Kestrine.Game.Events.Performance_AppStateChangedEvent.Stage;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Analytics;

/// <summary>
/// Measures the frame rate of each menu tab, during its transition and afterwards, and reports all tabs when the player starts a song.
/// </summary>
public sealed class KestrineFrontendAnalytics : IDiDestroyedHandler, IUpdatableBehaviour
{
    /// <summary>The assumed length of a tab's transition, in seconds.</summary>
    const double TransitionTimeDuration = 1;

    /// <summary>One tab's visits since the last report.</summary>
    sealed class FrontendTabSample(string screen, string analyticsPrefix)
    {
        public string Screen => screen;
        public string AnalyticsPrefix => analyticsPrefix;
        /// <summary>
        /// The minimum starts at the largest float so that the first measured rate replaces it.
        /// </summary>
        public float MinIdleFps = float.MaxValue, MaxIdleFps, AverageIdleFps, AverageTransitionFps;
        public int NumSamples;
        /// <summary>The frame rate during the first visit's transition. It isn't reset after a report.</summary>
        public float InitialTransitionFps;
        /// <summary>
        /// Stays set through Reset, so InitialTransitionFps is written once and later reports
        /// repeat it.
        /// </summary>
        public bool FirstSampleOfSessionRecorded;

        public void Reset()
        {
            MinIdleFps = float.MaxValue;
            MaxIdleFps = 0;
            AverageIdleFps = 0;
            AverageTransitionFps = 0;
            NumSamples = 0;
        }
    }

    readonly record struct Moment(double Time, int FrameCount)
    {
        public static Moment Now => new(Vantor.Time.Unscaled, Vantor.Time.FrameCount);

        /// <summary>
        /// Frames divided by seconds: 90 frames in 1.5 seconds give 60. If no time has passed the
        /// result is 0, which avoids dividing by zero.
        /// </summary>
        public float FpsUntil(Moment end) => end.Time > Time ? (float)((end.FrameCount - FrameCount) / (end.Time - Time)) : 0;
    }

    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly BasicFpsRecorder fpsRecorder = null!;
    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly Signal<TrackAppViewSessionEvent> appView = null!;
    [Inject] readonly Signal<Performance_AppStateChangedEvent> appState = null!;

    readonly FrontendTabSample[] tabSamples =
    [
        new("ShopScreen", "shop_"), new("LeaderboardScreen", "leaderboard_"), new("MainSongScreen", "homescreen_"),
        new("EventsScreen", "events_"), new("SocialScreen", "social_"),
    ];

    // The visit in progress.
    FrontendTabSample? active;
    /// <summary>
    /// This and the three fields below are meaningful only while active is set, and each new visit
    /// sets them afresh.
    /// </summary>
    Moment begun;
    /// <summary>The end of the tab's transition. Null until then.</summary>
    Moment? transitionEnd;
    float minFps, maxFps;

    [Inject]
    void Init()
    {
        updater.AddUpdatable(this);
        appView.Add(OnTrackAppViewChanged);
        appState.Add(OnStateChanged);
    }

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        appView.Remove(OnTrackAppViewChanged);
        appState.Remove(OnStateChanged);
    }

    /// <summary>Ends the visit of a tab when another tab opens, but not when a dialog opens above it.</summary>
    void OnTrackAppViewChanged(TrackAppViewSessionEvent view)
    {
        if (Array.Find(tabSamples, tab => tab.Screen == view.AppViewArea) is not { } tab) return;
        // Has to run before active is replaced, since it reads the old tab and its times. Opening
        // the same tab again also ends one visit and begins another.
        CompleteVisit();
        active = tab;
        begun = Moment.Now;
        transitionEnd = null;
        minFps = float.MaxValue;
        maxFps = 0;
    }

    public void Update()
    {
        if (active == null) return;
        // Takes the actual moment, not begun plus one second, so that the time and the frame count
        // belong together.
        if (transitionEnd == null && Time.Unscaled - begun.Time >= TransitionTimeDuration) transitionEnd = Moment.Now;
        if (transitionEnd != null)
        {
            minFps = Math.Min(minFps, fpsRecorder.Fps);
            maxFps = Math.Max(maxFps, fpsRecorder.Fps);
        }
    }

    void CompleteVisit()
    {
        if (active is not { } tab) return;
        // Cleared at once, so that a second call before the next visit does nothing.
        active = null;

        var now = Moment.Now;
        var isFirst = !tab.FirstSampleOfSessionRecorded;
        // If the player leaves before the transition has ended, the whole visit counts as
        // transition.
        var end = transitionEnd ?? now;
        var transitionFps = begun.FpsUntil(end);

        tab.FirstSampleOfSessionRecorded = true;
        if (isFirst) tab.InitialTransitionFps = transitionFps;
        // A first visit this short sets only InitialTransitionFps and isn't counted as a sample.
        if (isFirst && transitionEnd == null) return;

        var idleFps = end.FpsUntil(now);
        // Raised before the averages, which divide by it. Each average moves towards the new value
        // by its share: after 60, a second visit at 30 gives 60 + (30 - 60) / 2 = 45.
        tab.NumSamples++;
        tab.AverageTransitionFps += (transitionFps - tab.AverageTransitionFps) / tab.NumSamples;
        tab.AverageIdleFps += (idleFps - tab.AverageIdleFps) / tab.NumSamples;
        tab.MinIdleFps = Math.Min(tab.MinIdleFps, Math.Min(minFps, idleFps));
        tab.MaxIdleFps = Math.Max(tab.MaxIdleFps, Math.Max(maxFps, idleFps));
    }

    void OnStateChanged(Performance_AppStateChangedEvent changed)
    {
        // Ends the visit as loading begins, so that the frames of loading don't count towards the
        // tab.
        if (changed.CurrentStage == Stage.LoadingIntoRhythmGame) CompleteVisit();
        if (changed.CurrentStage == Stage.LoadedIntoRhythmGame) SendAnalytics(changed.PlayId ?? "");
    }

    void SendAnalytics(string playId)
    {
        // Ends a visit that is still open. If loading has already ended it, this does nothing.
        CompleteVisit();
        var report = analytics.GetEvent("performance.transition").Add(PlayId, playId);
        foreach (var tab in tabSamples)
        {
            // Tabs without samples are reported too. Their minimum is sent as 0, since the field
            // still holds the largest float.
            report.Add(tab.AnalyticsPrefix + "visited", tab.NumSamples > 0)
                .Add(tab.AnalyticsPrefix + "idle_min_fps", tab.NumSamples > 0 ? tab.MinIdleFps : 0)
                .Add(tab.AnalyticsPrefix + "idle_max_fps", tab.MaxIdleFps).Add(tab.AnalyticsPrefix + "avg_idle_fps", tab.AverageIdleFps)
                .Add(tab.AnalyticsPrefix + "initial_transition_fps", tab.InitialTransitionFps)
                .Add(tab.AnalyticsPrefix + "avg_transition_fps", tab.AverageTransitionFps);
            // Starts the next report's figures from nothing, so each report covers only the visits
            // completed since the one before, apart from the initial transition.
            tab.Reset();
        }
        analytics.TrackEvent(report);
    }
}
