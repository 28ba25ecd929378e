using System.Collections;
using Quillon.UI.Pools;

namespace Kestrine.Play.Hud;

/// <summary>Shows information about a totaliser event.</summary>
public interface ITotaliserEventInfo
{
    void Setup(LiveOpsTotaliserEvent evt);
}

/// <summary>
/// Shows the points that were collected in a song of a totaliser event, and a ticker with the latest gains. Hidden in other songs.
/// </summary>
public sealed class TotaliserEvent_RhythmGameHUD : Component, ITotaliserEventHud, iAudioInfoDataListener
{
    const float ShortestDelayBeforeFade = 0.1f, ShortInAnimation = 0.2f;
    /// <summary>The number of pooled flashes. Both thumbs may tap a tile while the two previous flashes are still visible.</summary>
    const int TilesAtOnce = 4;

    [Inject] readonly RhythmGameTotaliserEventTilesSystem totaliserSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly UserLiveOpsEvents? userLiveOpsEvents = null;
    [Inject(Optional = true)] readonly TileIconFactory? tileIcons = null;
    [Inject(Optional = true)] readonly GameInteractionController? notes = null;
    [Inject(Optional = true)] readonly KestrinePooling? pooling = null;
    [Inject(Optional = true)] readonly QuillAudio? quillAudio = null;
    [Inject(Optional = true)] readonly RhythmGameAccuracyFeedback? accuracyFeedback = null;

    [Authored] TamberText totalPointsLbl = null!;
    /// <summary>Shows the same icon as the event's tiles.</summary>
    [Authored] Image? eventIcon = null;
    /// <summary>Shows more about the event. Only some layouts have this element.</summary>
    [Authored] ITotaliserEventInfo? infoElement = null;
    [Authored] SceneObject tickerParent = null!;
    [Authored] TamberText tickerPointsLbl = null!;
    [Authored] FlowMotion tickerInAni = null!;
    [Authored] FlowMotion tickerBounceAni = null!;
    [Authored] FlowMotion tickerOutAni = null!;
    [Authored] FlowMultiToggle? tickerState = null;
    [Authored] string tickerBoostedParam = "boosted";
    [Authored] float delayBeforeFade = 0.8f;
    /// <summary>The flash on a collected tile. The prefab itself is inactive.</summary>
    [Authored] PooledTileTappedVfxFeedback? feedbackVfxPrefab = null;
    /// <summary>The ticker makes its sound only while this object is active.</summary>
    [Authored] SceneObject? audioToggle = null;

    readonly CharArray gainText = new(16);
    float delayLeftToFade;
    int drawnPoints;

    protected override void OnStarted()
    {
        tickerParent.Active = false;
        // The HUD has to be hidden here, since its toggle may have no state for songs without an event.
        if (!totaliserSystem.IsActive)
        {
            Object.Active = false;
            return;
        }

        totaliserSystem.Hud = this;
        if (userLiveOpsEvents?.Find(gameSetup.AssociatedLiveOpsEvent) is LiveOpsTotaliserEvent totaliserEvent)
            infoElement?.Setup(totaliserEvent);
        audioInfoDataProvider.AddListener(this);
        AudioInfoDataUpdated(audioInfoDataProvider.AudioInfoData);
        delayBeforeFade = Math.Max(delayBeforeFade, ShortestDelayBeforeFade);
        totalPointsLbl.SetLoc(0);

        var settings = gameConfig.LiveOpsTotaliserEventSettings;
        var isBoosted = totaliserSystem.HasActiveBooster;
        if (quillAudio)
            quillAudio.PostAudioEvent(isBoosted ? settings.rhythmGameStartBoostedAudioEvt : settings.rhythmGameStartNotBoostedAudioEvt);
        if (tickerState) tickerState[tickerBoostedParam] = isBoosted;

        if (accuracyFeedback) tickerParent.SetParent(accuracyFeedback.SpawnPosition.Object, keepWorldPlacement: false);
        if (feedbackVfxPrefab) pooling?.PrePool(feedbackVfxPrefab.Object, TilesAtOnce, PrePoolMode.EnsureCapacity);
    }

    /// <summary>Waits for the event's icon again. The first wait ended when the HUD was hidden while the play was loading.</summary>
    protected override void OnEnabled() => StartRoutine(ShowEventIcon());

    IEnumerator ShowEventIcon()
    {
        if (!eventIcon || tileIcons == null) yield break;
        while (!tileIcons.IsTileIconLoaded) yield return null;
        if (tileIcons.GetTileIconSprite() is { } icon) eventIcon.Sprite = icon;
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(totaliserSystem.Hud, this)) totaliserSystem.Hud = null;
        audioInfoDataProvider.RemoveListener(this);
    }

    /// <summary>Turns the ticker's sound off for wireless headphones, since it would be heard too late there.</summary>
    public void AudioInfoDataUpdated(AudioInfo audioInfo)
    {
        if (audioToggle) audioToggle.Active = !audioInfo.IsBluetooth && deviceSettings.EventTileAudio.Value;
    }

    public void Reset()
    {
        drawnPoints = 0;
        totalPointsLbl.SetLoc(0);
    }

    public void Collected(CollectableCollectionData data, int pointsGained, int newTotalPoints, float boostMultiplier)
    {
        var total = Boost(newTotalPoints, boostMultiplier);
        totalPointsLbl.SetLoc(total);
        // The gain is the difference between the boosted totals. Boosting each gain would lose fractions, since holds give single points.
        ShowGain(total - Boost(newTotalPoints - pointsGained, boostMultiplier));
        if (!data.IsLastBeat || !feedbackVfxPrefab || data.Interaction.Visual is not { } visual || !visual) return;
        var effect = pooling?.TryGet(feedbackVfxPrefab, null, visual.Object.Position, visual.Object.Rotation, false, false, true);
        if (effect) effect.Show(data);
    }

    public void TakenBack(int newTotalPoints, float boostMultiplier) => totalPointsLbl.SetLoc(Boost(newTotalPoints, boostMultiplier));

    static int Boost(int points, float multiplier) => (int)MathF.Floor(points * multiplier);

    void ShowGain(int gain)
    {
        drawnPoints += gain;
        tickerParent.Active = true;

        if (tickerOutAni.IsPlaying)
        {
            var isHardlyGone = tickerOutAni.Progress < 0.5f;
            if (isHardlyGone) tickerOutAni.Rewind(includeDelay: true);
            else tickerOutAni.Skip();
            (isHardlyGone ? tickerBounceAni : tickerInAni).PlayFromStart();
        }
        else if (tickerInAni.IsPlaying)
        {
            if (tickerInAni.Duration > ShortInAnimation)
            {
                tickerInAni.Skip();
                tickerBounceAni.PlayFromStart();
            }
        }
        else if (delayLeftToFade > 0) tickerBounceAni.PlayFromStart();
        else
        {
            drawnPoints = gain;
            tickerInAni.PlayFromStart();
        }

        gainText.Clear();
        tickerPointsLbl.SetLoc(gainText.Write('+').Write(drawnPoints));
        delayLeftToFade = Math.Max(delayLeftToFade, delayBeforeFade);
    }

    protected override void OnUpdate()
    {
        if (delayLeftToFade <= 0) return;
        delayLeftToFade -= Time.Delta;
        if (delayLeftToFade > 0) return;
        if (tickerInAni.IsPlaying || tickerBounceAni.IsPlaying || IsTileVisible()) delayLeftToFade = 0.001f;
        else tickerOutAni.PlayFromStart();
    }

    bool IsTileVisible()
    {
        if (notes == null) return false;
        foreach (var note in notes.Interactions)
            if (note.IsTotaliserEventTile && note.HasVisual) return true;
        return false;
    }
}
