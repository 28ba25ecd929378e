namespace Kestrine.Play.Notes;

/// <summary>Counts event points up on the screen.</summary>
public interface ITotaliserEventHud
{
    void Collected(CollectableCollectionData data, int gain, int points, float boosterMultiplier);
    /// <summary>A hold was interrupted and has to be played again: what it gave is gone.</summary>
    void TakenBack(int points, float boosterMultiplier);
    void Reset();
}

/// <summary>In songs of a collecting event some notes carry tiles; hitting them gives the event's points.</summary>
public sealed class RhythmGameTotaliserEventTilesSystem
{
    readonly GameSetup gameSetup;
    readonly GameInteractionData interactionData;
    readonly LiveOpsTotaliserEventSettings totaliserEventSettings;
    readonly IMorvicPlayerData? playerData;
    /// <summary>The last beat of each hold that was collected, and what it has given up to there.</summary>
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
    /// <summary>0 without a booster. It is shown, not applied to the points.</summary>
    public float ActiveBoosterMultiplier { get; set; }
    public bool HasActiveBooster => ActiveBoosterMultiplier > 1;
    /// <summary>Set by the HUD while it is there.</summary>
    public ITotaliserEventHud? Hud { get; set; }

    /// <summary>The same player gets the same tiles until the song was played.</summary>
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

    /// <summary>Remembers what a hold has given. Beats that come again belong to another try, and only the last try counts.</summary>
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

    /// <summary>Resets the points. The tiles stay on their notes.</summary>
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

    /// <summary>A hold gives its points in even steps, and the rest with the last one.</summary>
    public static int GetGain(int points, int beat, int beats)
    {
        if (beats <= 1) return points;
        int beatsPerStep = Math.Max(1, beats / points), steps = beats / beatsPerStep, perStep = points / steps;
        if (beat == beats) return points - (steps - 1) * perStep;
        return beat % beatsPerStep == 0 ? perStep : 0;
    }
}
