namespace Kestrine.Play.Notes;

/// <summary>Shows the event points that were collected in a song.</summary>
public interface ITotaliserEventHud
{
    void Collected(CollectableCollectionData data, int gain, int points, float boosterMultiplier);
    /// <summary>
    /// Called when a hold is played again after an interruption, and its previous points were subtracted. <paramref name="points"/> is the
    /// new total.
    /// </summary>
    void TakenBack(int points, float boosterMultiplier);
    void Reset();
}

/// <summary>
/// Counts the points that the player collects for a totaliser event. In the event's songs, some notes carry event tiles, and hitting these
/// notes gives points.
/// </summary>
public sealed class RhythmGameTotaliserEventTilesSystem
{
    readonly GameSetup gameSetup;
    readonly GameInteractionData interactionData;
    readonly LiveOpsTotaliserEventSettings totaliserEventSettings;
    readonly IMorvicPlayerData? playerData;
    /// <summary>For each hold, the last beat that was collected, and the points that the hold has given so far.</summary>
    readonly Dictionary<Interaction, (int Beat, int Gain)> holds = [];

    public RhythmGameTotaliserEventTilesSystem(GameSetup gameSetup, GameInteractionData interactionData, GameConfig gameConfig,
        [Inject(Optional = true)] IMorvicPlayerData? playerData, [Inject(Optional = true)] UserLiveOpsEvents? liveOpsEvents)
    {
        this.gameSetup = gameSetup;
        this.interactionData = interactionData;
        totaliserEventSettings = gameConfig.LiveOpsTotaliserEventSettings;
        this.playerData = playerData;
        if (!IsActive) return;
        if (totaliserEventSettings.continueScreenTimerSecsOverride != 0)
            gameSetup.ContinueScreenCountDownOverrideSec = totaliserEventSettings.continueScreenTimerSecsOverride;
        if (liveOpsEvents?.FindTyped<LiveOpsTotaliserEvent>(gameSetup.AssociatedLiveOpsEvent) is { NumberBoostersLeft: > 0 })
            ActiveBoosterMultiplier = totaliserEventSettings.boosterPointsMultiplier;
    }

    public bool IsActive => interactionData.IsTotaliserEventSong;
    public int Points { get; set; }
    /// <summary>The factor of the player's event booster, or 0 without a booster. It only affects the points that are shown.</summary>
    public float ActiveBoosterMultiplier { get; set; }
    public bool HasActiveBooster => ActiveBoosterMultiplier > 1;
    /// <summary>The HUD, which sets this property itself.</summary>
    public ITotaliserEventHud? Hud { get; set; }

    /// <summary>
    /// Chooses the notes that carry event tiles. The choice is random, but stays the same for a player until they have played the song.
    /// </summary>
    public void PopulateInteractions(List<Interaction> interactions)
    {
        if (!IsActive) return;
        holds.EnsureCapacity(interactions.Count);
        var created = playerData?.ProfileCreationTime ?? Time.UtcNow;
        var beatmap = unchecked((gameSetup.BeatMap?.id ?? 0) * 918713);
        new TotaliserTileChooser(
            totaliserEventSettings, MorvicRandom.CreateFromLong(created.Ticks + beatmap + (gameSetup.BeatmapTO?.PlayedCount ?? 0)))
            .Choose(interactions);
    }

    public void Collected(CollectableCollectionData data)
    {
        if (data.Type != CollectableType.TotaliserEvent) return;
        var points = GetPoints(data.Interaction);
        var gain = points < 1 ? 0 : GetGain(points, data.BeatNum, data.NumTotalBeats);
        if (data.NumTotalBeats > 1) KeepHold(data, gain);
        if (gain < 1) return;
        Points += gain;
        Hud?.Collected(data, gain, Points, ShownMultiplier);
    }

    float ShownMultiplier => Math.Max(ActiveBoosterMultiplier, 1);

    /// <summary>
    /// Stores the points that a hold has given. If the hold is played again, for example after a fail, its previous points are subtracted.
    /// </summary>
    void KeepHold(in CollectableCollectionData data, int gain)
    {
        holds.TryGetValue(data.Interaction, out var before);
        if (data.BeatNum <= before.Beat)
        {
            Points -= before.Gain;
            if (before.Gain > 0) Hud?.TakenBack(Points, ShownMultiplier);
            before.Gain = 0;
        }
        holds[data.Interaction] = (data.BeatNum, before.Gain + gain);
    }

    /// <summary>Resets the points. The notes keep their event tiles.</summary>
    public void Reset()
    {
        Points = 0;
        holds.Clear();
        Hud?.Reset();
    }

    public void PopulateEndResult(RhythmGameEnded_MorvicAudit audit) => audit.eventPoints = Points;

    int GetPoints(Interaction interaction)
    {
        if (interaction.ScoreType == ScoreType.None) return 0;
        var points = 0;
        foreach (var entry in totaliserEventSettings.tapScores)
            if (entry.ScoreType == interaction.ScoreType) points += entry.Value;
        return interaction is HoldInteraction ? points * Math.Max(1, totaliserEventSettings.tapVsHoleTileScoreMultiplier) : points;
    }

    /// <summary>
    /// Returns the event points that a note gives at a beat. Holds give their points in equal steps, and the last step also includes the
    /// remainder.
    /// </summary>
    public static int GetGain(int points, int beat, int beats)
    {
        if (beats <= 1) return points;
        int beatsPerStep = Math.Max(1, beats / points), steps = beats / beatsPerStep, perStep = points / steps;
        if (beat == beats) return points - (steps - 1) * perStep;
        return beat % beatsPerStep == 0 ? perStep : 0;
    }
}
