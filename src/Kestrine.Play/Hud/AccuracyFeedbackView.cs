/*
 * Drives the judgement word, the streak display and the stage banner. Setup has to run first,
 * since it creates the tweens and lays out texts in advance. Calls from the play then write the
 * streak and stage texts at once but only queue judgements, which OnUpdate hands through
 * ShowQueued to ShowWord. OnUpdate also advances the fades, the pulses and the two timers that
 * hide the word and the streak after inactivity. The word's fade acts on whichever text
 * activeFeedbackText holds, so it carries over when the word changes.
 */
namespace Kestrine.Play.Hud;

/// <summary>
/// Shows a word for how well a note was hit, and the length of the streak. Judgements are collected for two frames, and only the last one
/// is shown. If a note was missed in these frames, the word for the miss follows in the next frame.
/// </summary>
public sealed class AccuracyFeedbackView : Component
{
    /// <summary>
    /// Any negative value means that a timer is off. An expired timer is left negative too, so it
    /// fires just once.
    /// </summary>
    const float NoTimer = -1;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly CacheScoreTypeNames scoreTypeNames = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly KestrineFeatureScaling scaling = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly RhythmGameColours rhythmGameColours = null!;
    [Inject] readonly GameScoringUtils scoringUtils = null!;
    [Inject] readonly GameSongStreakColorData streakColors = null!;
    [Inject(Optional = true)] readonly UserPlayerCustomisations? player = null;

    [Authored] float feedbackNonActivityHideTime = 1, streakNonActivityHideTime = 2, missStreakNonActivityHideTime = 0.8f;
    [Authored] float masterFadeInTime = 0.4f, masterFadeOutTime = 0.2f, textFadeInTime = 0.4f, textPulseTime = 0.4f, pulseScale = 1.4f;
    [Authored] Color colorForMissStreak = Color.Black;
    [Authored] float streakTextSizeMaximumScale = 2.5f;
    [Authored] FlowMotion? bestAnimation = null;
    [Authored] List<ScoreType> scoresTypeForBestAnimation = [];
    [Authored] CanvasGroup mainFader = null!;
    [Authored] AccuracyFeedbackText feedbackTextPrefab = null!;
    [Authored] Graphic[] feedbackGraphicsToTint = [];
    [Authored] TamberText? streakText = null;
    [Authored] TamberText? multiplierText = null;
    [Authored] CanvasGroup streakCanvasGroup = null!;
    [Authored] FlowMotion? stateCompleteAnimation = null;
    [Authored] TamberText? stageCompleteLabel = null, stageBonusLabel = null;

    /// <summary>
    /// Keyed by translation, so judgements with the same translation share one text, styled for the
    /// type that was prepared first.
    /// </summary>
    readonly Dictionary<Translation, AccuracyFeedbackText> feedbackTexts = [];
    AccuracyFeedbackText? activeFeedbackText;
    bool useAccurateScoreNames, setup;
    float timeUntilFeedbackHide = NoTimer, timeUntilStreakHide = NoTimer, originalStreakTextSize;
    Color feedbackTextWrongLaneColour;
    FadeTween view = null!, word = null!, streak = null!;
    PulseTween wordPulse = null!, streakPulse = null!;
    (ScoreType Type, ScoreTypeTiming Timing)? queuedFeedback;
    bool queuedMissedInteraction;
    /// <summary>
    /// The last frame in which judgements are collected. One that arrives in frame 10 sets this to
    /// 11, and the word appears in the update of frame 12.
    /// </summary>
    int queuedFrame;

    public void Setup()
    {
        if (setup) return;
        useAccurateScoreNames = player is { AccuracyTextEnabled: true };
        feedbackTextWrongLaneColour = gameConfig.TopOfFunnelConfig.FeedbackTextWrongLaneColour.ToColor();
        PrepareWords();

        view = new(alpha => mainFader.Alpha = alpha, visible: true);
        // The tween calls this at once to apply alpha 0. At that moment activeFeedbackText is the
        // last word that PrepareWords created.
        word = new(alpha =>
        {
            if (activeFeedbackText) activeFeedbackText.Alpha = alpha;
        }, visible: false);
        streak = new(alpha => streakCanvasGroup.Alpha = alpha, visible: false);
        wordPulse = new(pulseScale);
        streakPulse = new(pulseScale);

        // Has to be read before PrepareStreaks, which changes the font size and computes each size
        // from this one.
        if (streakText) originalStreakTextSize = streakText.FontSize;
        PrepareLetters();
        PrepareStreaks();

        // Counts down to stage 0, and doesn't run at all without a label. Stages without a title
        // are skipped.
        for (var stage = gameSetup.BeatMap.GetStars().Length; stage >= 0 && stageCompleteLabel; stage--)
        {
            if (RhythmGameHUDUtils.GetCheckpointTitleLoc(stage, gameSetup.BeatMap, gameConfig.TopOfFunnelConfig) is not { } title) continue;
            stageCompleteLabel.SetLoc(title);
            stageCompleteLabel.KeepLayout();
        }
        foreach (var milestone in scoringUtils.GetStarMilestonesForCurrentBeatmapDifficulty() ?? [])
        {
            WriteStageBonus((int)milestone.Score);
            if (stageBonusLabel) stageBonusLabel.KeepLayout();
        }

        if (stateCompleteAnimation) stateCompleteAnimation.Object.Active = false;
        // Set last, because OnUpdate uses the tweens as soon as this is true.
        setup = true;
    }

    void PrepareWords()
    {
        feedbackTextPrefab.Object.Active = true;
        foreach ((var type, var name) in scoreTypeNames.GetScoreTypeNames(useAccurateScoreNames))
        {
            Prepare(type, name, name.earlyNameLoc);
            Prepare(type, name, name.lateNameLoc);
        }
        feedbackTextPrefab.Object.Active = false;
    }

    /// <summary>Prepares the glyphs, since drawing one for the first time takes too long for a frame of a song.</summary>
    void PrepareLetters()
    {
        const string Common = "0123456789.,x×+!?ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
        // Needs the keys that PrepareWords has added. The translated words can contain letters
        // that aren't in the common set.
        var letters = Common + string.Concat(feedbackTexts.Keys.Select(static translation => Lang.Tran(translation)));
        foreach (var label in (TamberText?[])[streakText, multiplierText, stageCompleteLabel, stageBonusLabel])
            if (label && label.Font is { } font) font.Prepare(letters);
    }

    /// <summary>
    /// Lays out the texts for all lengths of the streak that can be shown at a milestone. If the streak was set back to an earlier
    /// milestone, its length is counted from there.
    /// </summary>
    void PrepareStreaks()
    {
        // The longest text comes first, so that no later one enlarges a buffer.
        WriteStreak(9999, 9999.9f);

        var milestones = scoringUtils.GetStreakDataForCurrentBeatmapDifficulty() ?? [];
        for (var i = 0; i < milestones.Length; i++)
        {
            var reached = streakColors.GetStreakColorData(i);
            // The last milestone has no successor, so every larger popup length belongs to it.
            var next = i + 1 < milestones.Length ? (int)milestones[i + 1].StreakCount : int.MaxValue;
            SizeStreak(reached);
            KeepStreak(reached.StreakCount);
            // With milestones at 10, 25 and 50, the third one keeps 50, and also 40 and 25 for
            // streaks counted from the first and second.
            for (var k = 0; k < i; k++) KeepStreak(reached.StreakCount - (int)milestones[k].StreakCount);
            foreach (var popup in gameConfig.TopOfFunnelConfig.StreakPopupMilestones)
                if (popup > reached.StreakCount && popup < next) KeepStreak(popup);
            // Laid out once per milestone size, since ReduceStreak doesn't change the size and the
            // text appears in whichever one was set last.
            WriteStreakLost();
            if (streakText) streakText.KeepLayout();
        }
    }

    void KeepStreak(int amount)
    {
        WriteStreak(amount, 1);
        if (streakText) streakText.KeepLayout();
    }

    void Prepare(ScoreType type, ScoreTypeName name, Translation? translation)
    {
        // Both the early and the late name pass through here. A missing name or one already
        // prepared is skipped, as Add would throw on a duplicate key.
        if (translation == null || feedbackTexts.ContainsKey(translation)) return;
        activeFeedbackText = vantorFactory.InstantiateFromPrefab(feedbackTextPrefab, feedbackTextPrefab.Object.Parent)!;
        activeFeedbackText.Initialise(
            translation, rhythmGameColours.GetFeedbackTextColourForScore(type), type == ScoreType.Miss ? 0 : name.textKerning,
            scoresTypeForBestAnimation.Contains(type));
        feedbackTexts.Add(translation, activeFeedbackText);
    }

    // Feedback from the play

    public void UpdateFeedback(ScoreType type, ScoreTypeTiming timing)
    {
        // Only the first judgement of a batch sets the frame. Later ones replace the word without
        // delaying it, so a steady stream of notes can't postpone it forever.
        if (queuedFeedback == null) queuedFrame = Time.FrameCount + 1;
        queuedFeedback = (type, timing);
    }

    /// <summary>Shows the word for a miss, which is the same for all kinds of notes.</summary>
    public void ShowMissedFeedback()
    {
        // A miss doesn't move the frame if something is already queued. A judgement that arrives
        // after a miss does move it, and the miss then waits until that judgement has been shown.
        if (queuedFeedback == null && !queuedMissedInteraction) queuedFrame = Time.FrameCount + 1;
        queuedMissedInteraction = true;
    }

    public void UpdateStreak(StreakColorData data, int streakAmount)
    {
        // Without data there is no milestone to show, so the streak fades out and its last text
        // stays unchanged during the fade.
        if (!data.HasData()) ClearStreak();
        else
        {
            ColourStreak(data.GetBaseColor());
            streak.Fade(true, textFadeInTime);
            // Null clears the length but still writes the multiplier, for milestones that show
            // only the latter.
            WriteStreak(data.ShowStreakText ? streakAmount : null, data.ScoreMultiplier);
            SizeStreak(data);
            streakPulse.Play(streakCanvasGroup.Object, textPulseTime);
        }
        // While the view is hidden or fading out, the timer isn't restarted.
        if (view.Visible) timeUntilStreakHide = streakNonActivityHideTime;
    }

    public void ReduceStreak(StreakColorData data)
    {
        ColourStreak(data.GetBaseColor());
        streak.Fade(true, textFadeInTime);
        WriteStreakLost();
        WriteMultiplier(data.ScoreMultiplier);
        // Has to follow ColourStreak, which would paint over it. Only the multiplier keeps the
        // milestone's colour.
        if (streakText) streakText.Color = colorForMissStreak;
        streakPulse.Play(streakCanvasGroup.Object, textPulseTime);
        if (view.Visible) timeUntilStreakHide = missStreakNonActivityHideTime;
    }

    public void ClearStreak() => streak.Fade(false, textFadeInTime);

    /// <summary>
    /// Unlike ClearStreak, this also cuts short a fade that is under way.
    /// </summary>
    public void EnsureStreakInvisible() => streak.Jump(visible: false);

    /// <summary>
    /// The setters write to the groups directly. The tweens don't learn of it: a later fade starts
    /// from the tween's own alpha, and Visible stays as it was.
    /// </summary>
    public float MasterAlpha { get => mainFader.Alpha; set => mainFader.Alpha = value; }
    public float StreakAlpha { get => streakCanvasGroup.Alpha; set => streakCanvasGroup.Alpha = value; }
    /// <summary>The alpha of the word for the latest judgement, or 0 if there is none.</summary>
    public float FeedbackAlpha
    {
        get => activeFeedbackText ? activeFeedbackText.Alpha : 0;
        set
        {
            if (activeFeedbackText) activeFeedbackText.Alpha = value;
        }
    }

    /// <param name="bonus">The points for the stage. If they are 0, no number is shown.</param>
    public void ShowStageComplete(int stage, int bonus)
    {
        // A stage without a title shows nothing, not even its bonus.
        if (RhythmGameHUDUtils.GetCheckpointTitleLoc(stage, gameSetup.BeatMap, gameConfig.TopOfFunnelConfig) is not { } title) return;
        if (stageCompleteLabel) stageCompleteLabel.SetLoc(title);
        WriteStageBonus(bonus);
        if (stateCompleteAnimation) stateCompleteAnimation.PlayFromStart();
    }

    public void Show() => view.Fade(true, masterFadeInTime);

    public void Hide()
    {
        view.Fade(false, masterFadeOutTime);
        // Zero isn't "off" but "about to expire": the next update in which time has passed takes
        // both timers below 0 and fades out the word and the streak along with the view.
        timeUntilFeedbackHide = 0;
        timeUntilStreakHide = 0;
    }

    // Display

    protected override void OnUpdate()
    {
        if (!setup) return;
        view.Tick();
        word.Tick();
        streak.Tick();
        wordPulse.Tick();
        streakPulse.Tick();
        if (CountDown(ref timeUntilFeedbackHide)) word.Fade(false, textFadeInTime);
        if (CountDown(ref timeUntilStreakHide)) ClearStreak();
        if (queuedFrame < Time.FrameCount) ShowQueued();
    }

    /// <summary>Advances the timer. Returns true in the frame in which it expires.</summary>
    static bool CountDown(ref float timer)
    {
        // Without this check, a timer that is off would report its expiry in every frame.
        if (timer < 0) return false;
        timer -= Time.Delta;
        return timer < 0;
    }

    void ShowQueued()
    {
        // The pattern doesn't match null. A judgement takes precedence, and a queued miss stays
        // for the next update, as queuedFrame has already passed.
        if (queuedFeedback is var (type, timing))
        {
            queuedFeedback = null;
            ShowWord(type, timing, rhythmGameColours.GetFeedbackTextColourForScore(type));
            if (bestAnimation && scoresTypeForBestAnimation.Contains(type) && deviceSettings.Developer.EnablePerfectPlusAnimation.Value
                && scaling.UIFeedbackAnimationsEnabled)
                bestAnimation.PlayFromStart();
        }
        else if (queuedMissedInteraction)
        {
            queuedMissedInteraction = false;
            // Passes the wrong lane colour for the tinted graphics only. The word itself keeps the
            // colour that it was given in Prepare.
            ShowWord(ScoreType.Miss, ScoreTypeTiming.Early, feedbackTextWrongLaneColour);
        }
        else return;

        if (activeFeedbackText) wordPulse.Play(activeFeedbackText.Object, textPulseTime);
        if (view.Visible) timeUntilFeedbackHide = feedbackNonActivityHideTime;
    }

    void ShowWord(ScoreType type, ScoreTypeTiming timing, Color tint)
    {
        // Each graphic keeps its own alpha, so translucent parts stay translucent.
        foreach (var graphic in feedbackGraphicsToTint) graphic.Color = tint.WithAlpha(graphic.Color.A);
        var name = scoreTypeNames.GetScoreTypeName(type, useAccurateScoreNames);
        // Only Late selects the late name; any other timing uses the early one.
        var translation = timing == ScoreTypeTiming.Late ? name?.lateNameLoc : name?.earlyNameLoc;
        var previous = activeFeedbackText;
        // Without a prepared text, the previous word is hidden and nothing takes its place.
        activeFeedbackText = translation != null && feedbackTexts.TryGetValue(translation, out var found) ? found : null;
        if (previous && previous != activeFeedbackText) previous.SetVisible(false);
        if (!activeFeedbackText) return;
        activeFeedbackText.SetVisible(true);
        activeFeedbackText.Play();
        // A new word fades in from 0. If the previous word was still fading, the new one continues from its alpha instead.
        if (activeFeedbackText != previous && word.Alpha == 1) word.Jump(visible: false);
        else activeFeedbackText.Alpha = word.Alpha;
        // Does nothing if a fade-in is already running. If the previous word had reached 0.6, the
        // new one starts there and the same tween takes it on to 1. If the word was fading out,
        // the fade turns round from its current alpha.
        word.Fade(true, textFadeInTime);
    }

    void ColourStreak(Color colour)
    {
        if (streakText) streakText.Color = colour;
        if (multiplierText) multiplierText.Color = colour;
    }

    void SizeStreak(in StreakColorData data)
    {
        // Scales from the original size, so repeated calls don't add up. With a maximum scale of
        // 2.5, an exaggeration of 0 gives 1 times the size, 0.5 gives 1.75 times and 1 gives 2.5
        // times.
        if (streakText)
            streakText.FontSize = originalStreakTextSize * (1 + (streakTextSizeMaximumScale - 1) * data.StreakMilestoneSizeExaggeration);
    }

    void WriteStreakLost()
    {
        if (streakText) streakText.SetLoc(TamberLang.GetTranslator("accuracy-feedback-streak-lost"));
    }

    void WriteMultiplier(float multiplier)
    {
        if (multiplierText)
            multiplierText.SetLoc(TamberLang.GetTranslator("accuracy-feedback-streak-multiplier").Bind("multiplier", multiplier));
    }

    void WriteStageBonus(int bonus)
    {
        if (!stageBonusLabel) return;
        if (bonus > 0) stageBonusLabel.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", bonus));
        else stageBonusLabel.ClearLoc();
    }

    void WriteStreak(int? amount, float multiplier)
    {
        WriteMultiplier(multiplier);
        if (!streakText) return;
        if (amount is { } count) streakText.SetLoc(TamberLang.GetTranslator("accuracy-feedback-streak").Bind("streak", count));
        else streakText.ClearLoc();
    }
}
