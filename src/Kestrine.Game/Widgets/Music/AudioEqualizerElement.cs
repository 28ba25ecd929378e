/*
 * Turns the frequency values of the playing music into bar heights for an AudioEqualizerCore.
 * RefreshPlayingStatus registers the element with the controller only while it is started, enabled
 * and its song is playing; StopListening undoes that and flattens the bars. Each MusicEQChanged
 * call then expands the raw values into realSamples, optionally smooths them and adds noise, and
 * repeats them across samplesForVisual. OnUpdate only advances the sideways offset and the
 * rotation, so a new offset becomes visible with the next music values.
 */
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Music;

/// <summary>Bars that move with the menus' music, or only with one of its songs.</summary>
public sealed class AudioEqualizerElement : UIElement, IMusicEQChangeListener
{
    /// <summary>
    /// With smoothRatio 0, a bar among equal neighbours of 1 becomes 2 * 0.242 + 0.399 = 0.883.
    /// With smoothRatio 1, the neighbours no longer count and the bar becomes 0.798 of itself.
    /// </summary>
    const float NeighboursWeight = 0.242f, OwnWeight = 0.399f;

    [Inject] readonly IMusicEQController musicEQController = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] AudioEqualizerCore? equalizerCore = null;
    [Authored] int numVisualSamples = 128;
    [Authored] int numRealSamples = 32;
    /// <summary>The number of extra copies that are shown of each measured bar.</summary>
    [Authored] int numClonedSamples = 0;
    [Authored] int numLowSamples = 0;
    [Authored] int lowSamplePercentage = 30;
    [Authored] int sampleNoisePercentage = 0;
    /// <summary>How often the bars' random deviations change. At 1, they change 10 times per second.</summary>
    [Authored] float noiseSpeed = 0.25f;
    [Authored] bool smoothSamples = false;
    [Authored] float smoothRatio = 0;
    /// <summary>
    /// Whether every second repetition of the measured bars is mirrored, so that neighbouring bars don't differ abruptly.
    /// </summary>
    [Authored] bool mirrorSamplesOnWrap = true;
    /// <summary>Whether the bars travel sideways.</summary>
    [Authored] bool rotateBarIndex = false;
    [Authored] float barChangePerSecond = 1;
    /// <summary>Whether the whole element rotates.</summary>
    [Authored] bool rotateRoot = false;
    [Authored] float degreesPerSecond = 1;

    float[] samplesForVisual = [], realSamples = [], unsmoothed = [], randomSamples = [];
    /// <summary>
    /// Starts at -1 so that the first round of noise, whose id is 0 or more, draws new deviations.
    /// </summary>
    long noiseId = -1;
    float barRotateOffset, rotationAngle;
    SongTemplate? songTemplate, currentlyPlayingSong;
    bool started, isListeningForEQ;

    /// <summary>
    /// Without a chosen song this is true even if no song is known to be playing.
    /// </summary>
    public bool ActiveSongIsCurrentlyPlaying => songTemplate == null || songTemplate == currentlyPlayingSong;

    [Inject]
    void Listen(Signal<MusicStarted> musicStarted)
    {
        AutoUiScreenCanvasLink.EnsureAttachedToTarget(this);
        // Only values between 0 and 1 reduce the number of bars; any other value keeps them all.
        // With 128 bars, 0.3 gives 38.4, rounded up to 39.
        var detail = featureScaling.EqualiserSimplification is > 0 and < 1 and var simplification ? simplification : 1;
        samplesForVisual = new float[(int)MathF.Ceiling(numVisualSamples * detail)];
        AdjustSampleSize();
        musicStarted.Add(music =>
        {
            currentlyPlayingSong = music.SongTemplate;
            RefreshPlayingStatus();
        }, this);
    }

    public int SamplesSize() => numRealSamples * (1 + numClonedSamples);

    /// <summary>
    /// Keeps the three working arrays at the same length, since they share one index. If the size
    /// hasn't changed, their contents are kept.
    /// </summary>
    public void AdjustSampleSize()
    {
        var size = SamplesSize();
        if (realSamples.Length == size) return;
        realSamples = new float[size];
        unsmoothed = new float[size];
        randomSamples = new float[size];
    }

    /// <param name="songToListenOutFor">The song that the bars react to. Null for any.</param>
    public void Setup(SongTemplate? songToListenOutFor)
    {
        songTemplate = songToListenOutFor;
        RefreshPlayingStatus();
    }

    protected override void OnStarted()
    {
        started = true;
        // Covers music that began before this element started. Without a selector, a chosen song
        // counts as silent until the next MusicStarted.
        currentlyPlayingSong = appMusicSelector?.SongTemplate;
        if (equalizerCore) equalizerCore.SetSamples(samplesForVisual);
        RefreshPlayingStatus();
    }

    protected override void OnEnabled() => RefreshPlayingStatus();
    protected override void OnDisabled() => StopListening();
    protected override void OnDestroyed() => StopListening();

    public void RefreshPlayingStatus()
    {
        // Enabling can come before the start, so OnStarted calls this again once the element is
        // ready.
        if (!started || !IsActiveAndEnabled) return;
        if (!ActiveSongIsCurrentlyPlaying) StopListening();
        else if (!isListeningForEQ)
        {
            isListeningForEQ = true;
            // Registration is by sample count, so StopListening has to pass the same number. The
            // flag keeps adding and removing paired.
            musicEQController.AddListener(numRealSamples, this);
        }
    }

    void StopListening()
    {
        if (!isListeningForEQ) return;
        isListeningForEQ = false;
        musicEQController.RemoveListener(numRealSamples, this);
        // Without this, the bars would freeze at their last heights.
        Array.Clear(samplesForVisual);
        if (equalizerCore) equalizerCore.SetSamples(samplesForVisual);
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        if (!equalizerCore) return;

        for (var i = 0; i < realSamples.Length; i++)
        {
            // With two clones, i = 7 gives bar 2, copy 1. The first numLowSamples copies of each
            // bar are lowered: with 1, copy 0 gets 30% by default and the other two keep full
            // height. rawValues needs at least numRealSamples entries.
            var (bar, copy) = Math.DivRem(i, numClonedSamples + 1);
            realSamples[i] = rawValues[bar] * (copy < numLowSamples ? lowSamplePercentage / 100f : 1);
        }
        if (smoothSamples) Smooth();
        if (sampleNoisePercentage > 0) AddNoise();

        for (var i = 0; i < samplesForVisual.Length; i++)
        {
            var (wraps, sample) = Math.DivRem(i, realSamples.Length);
            // With 32 samples, i = 40 is sample 8 of the second repetition, mirrored to 23. Bars
            // 31 and 32 both show sample 31, so the seam has no jump.
            if (mirrorSamplesOnWrap && wraps % 2 == 1) sample = realSamples.Length - 1 - sample;
            // The remainder carries bars past the end back to the start: of 64 bars, bar 63 with
            // offset 2.7 lands at 1.
            samplesForVisual[(i + (int)barRotateOffset) % samplesForVisual.Length] = realSamples[sample];
        }
        equalizerCore.SetSamples(samplesForVisual);
    }

    void Smooth()
    {
        // Neighbours are read from this copy, because realSamples is overwritten bar by bar. The
        // first and last bars are each other's neighbours.
        realSamples.CopyTo(unsmoothed, 0);
        var last = unsmoothed.Length - 1;
        for (var i = 0; i <= last; i++)
        {
            var before = unsmoothed[i == 0 ? last : i - 1];
            var after = unsmoothed[i == last ? 0 : i + 1];
            realSamples[i] = (1 - smoothRatio) * NeighboursWeight * (before + after) + (1 + smoothRatio) * OwnWeight * unsmoothed[i];
        }
    }

    void AddNoise()
    {
        // Changes 10 * noiseSpeed times per second, so 2.5 times at 0.25. In between, the same
        // deviations are added to each new set of values.
        var id = (long)Math.Round(Time.Unscaled * 10 * noiseSpeed);
        for (var i = 0; i < realSamples.Length; i++)
        {
            // A sample of 0.5 with 20 percent noise deviates by at most 0.1 either way.
            if (id != noiseId) randomSamples[i] = realSamples[i] / 100 * sampleNoisePercentage * (2 * Random.Shared.NextSingle() - 1);
            realSamples[i] += randomSamples[i];
        }
        // Stored after the loop, since every bar has to compare with the previous id.
        noiseId = id;
    }

    protected override void OnUpdate()
    {
        if (rotateBarIndex) barRotateOffset = (barRotateOffset + barChangePerSecond * Time.Delta) % samplesForVisual.Length;
        // A negative speed gives a negative remainder, which can't serve as an index: with 64
        // bars, -1 becomes 63.
        if (barRotateOffset < 0) barRotateOffset += samplesForVisual.Length;
        if (!rotateRoot) return;
        rotationAngle = (rotationAngle + degreesPerSecond * Time.Delta) % 360;
        Object.LocalAngles = new(0, 0, rotationAngle);
    }
}
