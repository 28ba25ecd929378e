namespace Kestrine.Rules.Boxes;

/// <summary>
/// Manages the songs that the player has liked, from which wishlist boxes are filled. If only few songs are left to win, fewer liked songs
/// are enough to open such a box.
/// </summary>
public sealed class LikedBeatmapsSystem
{
    public readonly record struct UpdateResult(UserLikedBeatmaps.AddResult Add, UserLikedBeatmaps.RemoveResult Remove)
    {
        public bool AddWasSuccess => Add == UserLikedBeatmaps.AddResult.Success;
        public bool RemoveWasSuccess => Remove == UserLikedBeatmaps.RemoveResult.Success;

        public string GetAddFailureMessage() => Add switch
        {
            UserLikedBeatmaps.AddResult.NullBeatmap => "Tried to add a null beatmap template.",
            UserLikedBeatmaps.AddResult.AlreadyInList => "Tried to add a beatmap that was already in the list of liked songs.",
            _ => "",
        };

        public string GetRemoveFailureMessage() => Remove switch
        {
            UserLikedBeatmaps.RemoveResult.NullBeatmap => "Tried to remove a null beatmap template.",
            UserLikedBeatmaps.RemoveResult.WasNotRemoved => "Was not removed from the existing list.",
            _ => "",
        };
    }

    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public UpdateResult Cmd_UpdateLikedBeatmaps(IEnumerable<BeatmapTemplate?> toAdd, IEnumerable<BeatmapTemplate?> toRemove) =>
        new(userLikedBeatmaps.Cmd_AddBeatmaps(toAdd), userLikedBeatmaps.Cmd_RemoveBeatmaps(toRemove));

    public UpdateLikedBeatmaps_MorvicAudit GetAuditLikeBeatmap(BeatmapTemplate beatmap) => new(gameConfig.Root) { toAdd = [beatmap] };
    public UpdateLikedBeatmaps_MorvicAudit GetAuditRemoveLikedBeatmap(BeatmapTemplate beatmap) =>
        new(gameConfig.Root) { toRemove = [beatmap] };
    public UpdateLikedBeatmaps_MorvicAudit GetAuditToggleBeatmap(BeatmapTemplate beatmap) =>
        IsLikedBeatmap(beatmap) ? GetAuditRemoveLikedBeatmap(beatmap) : GetAuditLikeBeatmap(beatmap);

    public bool IsLikedBeatmap(BeatmapTemplate? beatmap) => userLikedBeatmaps.IsLikedBeatmap(beatmap);
    public int GetTotalNumLikedBeatmaps() => userLikedBeatmaps.GetTotalLikedBeatmaps();
    public int GetTotalNumLikedAndUnownedBeatmaps() => userLikedBeatmaps.GetTotalLikedBeatmapsWithOwnedRemoved();

    List<BeatmapTemplate> FindUnownedSongs() =>
        [.. campaignSongs.AllBeatmapsInUserCampaign.Where(beatmap => !userBeatmaps.IsOwned(beatmap))];

    /// <summary>
    /// Finds the songs that a box can still draw. Songs in other boxes are left out: if one of those is opened first, this box would be
    /// empty.
    /// </summary>
    List<BeatmapTemplate> FindSongsToWin()
    {
        gachaBoxSystem.CalculateCampaignSongsAndAllocatedSongs(out var beatmaps, out _);
        return beatmaps.FindAll(beatmap => !userBeatmaps.IsOwned(beatmap));
    }

    public int GetTotalRequiredLikedBeatmapsForBoxSlot()
    {
        var left = FindUnownedSongs().Count;
        var settings = gameConfig.WishlistSettings;
        if (left == 0) return 0;
        if (left < settings.numberOfBeatmapsLeftBeforeRequireJustOne) return 1;
        return left < settings.numberOfBeatmapsLeftBeforeRequireLessLiked && settings.requireLessLikedBeatmapsDivisor > 0
            ? (int)(left / settings.requireLessLikedBeatmapsDivisor)
            : Math.Min(left, settings.minimumNumLikedBeatmapsToOpenWishlistBox);
    }

    public bool HasEnoughLikedSongsToOpen() => GetTotalRequiredLikedBeatmapsForBoxSlot() > 0 && CountMissingWishes() < 1;

    /// <summary>
    /// How many songs the player must still like to open a wishlist box. At least one liked song must be one that the box can draw.
    /// </summary>
    public int CountMissingWishes() => Math.Max(
        GetTotalRequiredLikedBeatmapsForBoxSlot() - GetTotalNumLikedAndUnownedBeatmaps(), FindSongsToWin().Exists(IsLikedBeatmap) ? 0 : 1);

    /// <summary>Whether the player has liked enough songs, but other boxes hold them all.</summary>
    public bool AreAllWishesInBoxes() => GetTotalNumLikedAndUnownedBeatmaps() >= Math.Max(1, GetTotalRequiredLikedBeatmapsForBoxSlot())
        && !FindSongsToWin().Exists(IsLikedBeatmap);

    public bool CanShowShowWishlistBoxDisplay() => GetTotalRequiredLikedBeatmapsForBoxSlot() != 0 && FindSongsToWin().Count > 0;

    /// <summary>
    /// Creates a command that likes the missing songs for the player, first those that a box can draw. Null if enough songs are liked.
    /// </summary>
    public UpdateLikedBeatmaps_MorvicAudit? CreateAuditToAutoFillWishlistSongs(MorvicRandom random)
    {
        if (GetTotalRequiredLikedBeatmapsForBoxSlot() < 1) return null;
        var missing = CountMissingWishes();
        var toWin = FindSongsToWin();
        List<BeatmapTemplate> chosen = [];

        foreach (var beatmaps in new[] { toWin, FindUnownedSongs().FindAll(beatmap => !toWin.Contains(beatmap)) })
        {
            var candidates = beatmaps.FindAll(beatmap => !IsLikedBeatmap(beatmap));
            for (; missing > 0 && candidates.Count > 0; missing--)
            {
                var index = random.Range(0, candidates.Count);
                chosen.Add(candidates[index]);
                candidates.RemoveAt(index);
            }
        }
        return chosen.Count == 0 ? null : new(gameConfig.Root) { toAdd = [.. chosen] };
    }

    public void LogDebugInformation()
    {
        const string channel = "LikedBeatmaps";
        Logger.LogCh(channel, $"Liked beatmaps ({GetTotalNumLikedBeatmaps()}):");
        foreach (var beatmap in userLikedBeatmaps.GetLikedBeatmaps()) Logger.LogCh(channel, $"({beatmap?.id}) {beatmap?.idLabel}");
        Logger.LogCh(channel, $"Liked beatmaps with owned removed:{GetTotalNumLikedAndUnownedBeatmaps()}, num songs left to unlock:"
            + $"{FindUnownedSongs().Count}, required to unlock or open wishlist box:"
            + $"{GetTotalRequiredLikedBeatmapsForBoxSlot()}, can unlock or open wishlist box:{HasEnoughLikedSongsToOpen()}");
    }
}
