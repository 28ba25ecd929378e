namespace Kestrine.Rules.Songs;

public sealed partial class UserBeatmaps
{
    /// <summary>What a session start has changed about the player's songs.</summary>
    public sealed class RemovalResolveComplete
    {
        public bool BeatmapsRemoved { get; set; }
        public bool BeatmapsDisabled { get; set; }
        public List<BeatmapTO> ActiveBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> RemovedBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> DisabledBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> ReinstatedBeatmaps { get; } = [];
        public List<BeatmapTO> ReenabledBeatmaps { get; } = [];
        public List<BeatmapReplacementTemplate> BeatmapReplacementsPerformed { get; } = [];

        public bool ActiveBeatmapVersionChanged => ActiveBeatmapsWithChangedVersion.Count > 0;
        public bool RemovedBeatmapVersionChanged => RemovedBeatmapsWithChangedVersion.Count > 0;
        public bool BeatmapsReinstated => ReinstatedBeatmaps.Count > 0;
        public bool BeatmapsReenabled => ReenabledBeatmaps.Count > 0;
        public bool BeatmapReplacements => BeatmapReplacementsPerformed.Count > 0;
    }
}
