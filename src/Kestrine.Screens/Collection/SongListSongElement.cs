using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;

namespace Kestrine.Screens.Collection;

/// <summary>A song in the collection, with the player's result or, if they don't have the song, an explanation of how to win it.</summary>
public sealed class SongListSongElement : UIElement
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionController songCollectionController = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] FlowMultiToggle? uiState = null;
    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] GradeDisplayElement? gradeDisplayElement = null;
    /// <summary>
    /// For a deluxe song that isn't won yet, shows the player's grade in its standard version. Null to use the usual grade display.
    /// </summary>
    [Authored] GradeDisplayElement? deluxeStandardVersionGradeElement = null;
    [Authored] TamberText? scoreText = null;
    [Authored] SongDownloadProgressElement? downloadProgress = null;
    /// <summary>Visible if the player also has the song's deluxe version.</summary>
    [Authored] SceneObject? deluxeModeAvailable = null;
    [Authored] UIButton? selectSongButton = null;
    /// <summary>Plays a preview. For rows that don't play it when they are tapped.</summary>
    [Authored] UIButton? previewButton = null;
    /// <summary>Leads to the standard version of a deluxe song, which the player has to play to earn the deluxe one.</summary>
    [Authored] UIButton? deluxeSongPlayRegularSong = null;
    /// <summary>Opens the list of the scores that are needed for each medal.</summary>
    [Authored] UIButton? medalBreakdownsInfoBtn = null;
    [Authored] UIButton? toggleLikeButton = null;
    /// <summary>Leads to an offer that may hold the song.</summary>
    [Authored] UIButton? buyBundleButton = null;
    /// <summary>Shows the tour that the song belongs to.</summary>
    [Authored] TotaliserEvent_InfoElement? totaliserInfoElement = null;
    [Authored] UIRect? heartSourceLocation = null;
    [Authored] FlowMotion? addedToWishListAnimation = null;
    /// <summary>
    /// Highlights that show new players which song to play next, and which one to wish for. The configuration may replace their look.
    /// </summary>
    [Authored] SceneObject? ftueHighlightParent = null, ftueHeartHighlightParent = null;

    SceneObject? ftueHighlightObject, ftueHeartHighlightObject;
    Action<bool, BeatmapTemplate>? onSelected;
    Action<SongListSongElement>? onLikeToggled;
    Action<BeatmapTemplate>? onPreview;
    BeatmapTO? beatmapTO;
    /// <summary>The song whose best result the row shows.</summary>
    BeatmapTO? reached;
    IShopItem? bundle;

    public BeatmapTemplate? BeatmapTemplate { get; private set; }
    public UIRect HeartSourceLocation => heartSourceLocation ? heartSourceLocation : Rect;
    /// <summary>Whether the player has the song, even if it was disabled.</summary>
    public bool IsUnlocked => beatmapTO != null;

    [Inject]
    void Listen()
    {
        selectSongButton.TryAddListener(OnSelected);
        previewButton.TryAddListener(OnPreview);
        deluxeSongPlayRegularSong.TryAddListener(OnDeluxePlayRegularSong);
        medalBreakdownsInfoBtn.TryAddListener(OnMedalBreakdownsInfoClicked);
        toggleLikeButton.TryAddListener(OnLikeToggled);
        buyBundleButton.TryAddListener(OnBuyBundleClicked);
    }

    public void Setup(
        BeatmapTemplate beatmap, Action<bool, BeatmapTemplate> onSelected, Action<SongListSongElement> onLikeToggled,
        Action<BeatmapTemplate> onPreview, Func<BeatmapTemplate, IShopItem?> findBundle)
    {
        BeatmapTemplate = beatmap;
        this.onSelected = onSelected;
        this.onLikeToggled = onLikeToggled;
        this.onPreview = onPreview;
        beatmapTO = userBeatmaps.GetOwnedBeatmap(beatmap) ?? userBeatmaps.GetDisabledBeatmap(beatmap);
        if (songInfoElement) songInfoElement.Setup(beatmap);
        if (downloadProgress) downloadProgress.Setup(beatmap.Song);

        var isFutureDeluxe = beatmapTO == null && deluxeBeatmaps.IsUnlockableInFuture(beatmap);
        var standard = isFutureDeluxe ? userBeatmaps.GetOwnedBeatmap(deluxeBeatmaps.GetCampaignVersion(beatmap)) : null;
        if (deluxeStandardVersionGradeElement) deluxeStandardVersionGradeElement.Setup(standard);
        reached = beatmapTO ?? (deluxeStandardVersionGradeElement ? null : standard);
        if (gradeDisplayElement) gradeDisplayElement.Setup(reached);
        GameObjectUtils.SetActiveIfExists(scoreText, reached != null);
        if (scoreText) scoreText.SetLoc(reached?.HighestScore?.absoluteScore ?? 0);

        var isOwned = IsUnlocked;
        var isInBoxes = !isOwned
            && (campaignSongsSystem.IsSongAvailableInUserRank(beatmap) || deluxeBeatmaps.IsDeluxeBeatmapUnlockable(beatmap));
        GameObjectUtils.SetActiveIfExists(deluxeModeAvailable,
            isOwned && deluxeBeatmaps.IsDeluxeFeatureUnlocked() && userBeatmaps.IsOwned(deluxeBeatmaps.GetDeluxeVersion(beatmap)));
        bundle = isOwned || !buyBundleButton ? null : findBundle(beatmap);
        var tour = userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap);
        if (tour != null && totaliserInfoElement) totaliserInfoElement.Setup(tour);

        if (!uiState)
        {
            UpdateFtueHighlights();
            return;
        }

        uiState.Setup();
        uiState["canBuyBundle"] = bundle != null;
        uiState["IsOwned"] = isOwned;
        uiState["IsAvailableInRecordBox"] = isInBoxes;
        uiState["IsLocked"] = !isOwned && !isInBoxes;
        uiState["isFutureDeluxeWithOwnedStandard"] = standard != null;
        uiState["isFutureDeluxeWithUnownedStandard"] = isFutureDeluxe && standard == null;
        uiState["HasPreviewElement"] = !isOwned;
        uiState["HasLikeElement"] = !isOwned && beatmap.GetBeatmapType() != BeatmapVariantType.Promode;
        uiState["IsNew"] = beatmapTO != null && filterModel.IsNew(beatmapTO);
        uiState["HasMedalElement"] = reached != null;
        uiState["IsUnplayed"] = reached is { PlayedCount: 0 };
        uiState["isTotaliserEvent"] = tour is { IsTotaliserComplete: false };
        RefreshLikedUI(instant: true);
    }

    void OnSelected()
    {
        if (campaignSongsSystem.IsUserPlayable(BeatmapTemplate)) onSelected?.Invoke(IsUnlocked, BeatmapTemplate!);
    }

    void OnPreview()
    {
        if (campaignSongsSystem.IsUserPlayable(BeatmapTemplate)) onPreview?.Invoke(BeatmapTemplate!);
    }

    void OnDeluxePlayRegularSong()
    {
        if (campaignSongsSystem.IsUserPlayable(BeatmapTemplate) && deluxeBeatmaps.GetCampaignVersion(BeatmapTemplate) is { } standard)
            onSelected?.Invoke(userBeatmaps.IsOwned(standard), standard);
    }

    void OnMedalBreakdownsInfoClicked()
    {
        // By the time that the dialog has loaded, the row may show another song.
        if (reached is not { template: var beatmap } || !campaignSongsSystem.IsUserPlayable(BeatmapTemplate)) return;
        screenManager.RequestDialog<ScoreToMedalsBreakdownInfoDialog>(
            dialog => dialog.Setup(beatmap.GetBeatmapType(), beatmap.GetDifficulty()));
    }

    void OnLikeToggled()
    {
        if (!campaignSongsSystem.IsUserPlayable(BeatmapTemplate)) return;
        onLikeToggled?.Invoke(this);
        RefreshLikedUI(instant: false);
    }

    void OnBuyBundleClicked()
    {
        if (bundle != null) songCollectionController.ShowOffer(bundle);
    }

    public void SetCurrentPlayingBeatmap(BeatmapTemplate? beatmap)
    {
        if (!uiState) return;
        var isPreviewed = beatmap != null && beatmap == BeatmapTemplate;
        uiState["PreviewActive"] = isPreviewed;
        uiState["PreviewWaitingDownload"] = isPreviewed && !songAssetLoader.HasDownloadedAudioForSong(beatmap!.Song);
    }

    /// <summary>Resets the row before it is reused for another song.</summary>
    public void Clear()
    {
        if (downloadProgress) downloadProgress.Clear();
        SetCurrentPlayingBeatmap(null);
        if (!addedToWishListAnimation) return;
        addedToWishListAnimation.Skip();
        addedToWishListAnimation.RestoreToOriginalState();
    }

    /// <param name="instant">Whether to skip the animation. False after a tap on this row's heart.</param>
    public void RefreshLikedUI(bool instant)
    {
        var isLiked = userLikedBeatmaps.IsLikedBeatmap(BeatmapTemplate);
        if (uiState)
        {
            uiState["IsLiked"] = isLiked;
            uiState["IsJustLiked"] = isLiked && !instant;
        }
        UpdateFtueHighlights();
        if (!addedToWishListAnimation) return;
        if (!instant && isLiked && !userBeatmaps.IsOwned(BeatmapTemplate)) addedToWishListAnimation.PlayFromStart();
        // The animation's last frame mustn't stay visible after the song has left the wishlist.
        else if (!addedToWishListAnimation.IsPlaying) addedToWishListAnimation.RestoreToOriginalState();
        else if (!instant && !isLiked) addedToWishListAnimation.PlayForward(5);
    }

    public void UpdateFtueHighlights()
    {
        var ftue = gameConfig.FtueConfig;
        GameObjectUtils.SetActiveIfExists(
            ftueHighlightParent, beatmapTO is { PlayedCount: 0 } && IsMet(ftue.showSongCollectionElementHighlight));
        GameObjectUtils.SetActiveIfExists(
            ftueHeartHighlightParent, beatmapTO == null && IsMet(ftue.songCollectionWishlistHeartHighlightReq));
        Dress(ftueHighlightParent, ref ftueHighlightObject, ftue.SongCollectionElementHighlight);
        Dress(ftueHeartHighlightParent, ref ftueHeartHighlightObject, ftue.songCollectionWishlistHeartHighlight);

        bool IsMet(RequirementTemplate? requirement) => requirement != null && requirements.IsRequirementsMet(requirement);
    }

    /// <summary>Replaces a highlight's look with the configured one when it first becomes visible.</summary>
    void Dress(SceneObject? highlight, ref SceneObject? look, VantorAsset? asset)
    {
        if (asset is null || look != null || !highlight || !highlight.Active) return;
        look = vantorFactory.InstantiateGameObject("Highlight", highlight);
        foreach (var own in highlight.Children) own.Active = own == look;
        vantorFactory.InstantiateFromVantorAsset<SceneObject>(asset, null, look);
    }
}
