/*
 * Builds the track skin page as a column of headers and grids. Populate chooses between one block
 * for all songs and one block per genre, and AddTrackSkinsAndHeader spawns each block and records
 * its elements. Tapping an element opens the preview dialog, whose callbacks refresh the recorded
 * elements in place. Clear removes the blocks and resets the state, so it has to run before the
 * page is populated again, or the blocks would appear twice.
 */
namespace Kestrine.Screens.Customisations;

/// <summary>The track skins: those for all songs, or those for each genre.</summary>
public sealed class ProfileScreenTrackSkinsUI : CosmeticsPicker
{
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly TrackSkinSystem trackSkinSystem = null!;
    [Inject] readonly LiveOpsTrackSkinSettings liveOpsTrackSkinSettings = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] TrackSkinElement? elementPrefab = null;
    [Authored] ProfileScreenTrackSkinHeaderElement? headerGenreElementPrefab = null;
    /// <summary>The header above the skins for all songs.</summary>
    [Authored] ProfileScreenTrackSkinHeaderElement? headerGlobalElementPrefab = null;
    [Authored] SceneObject? skinsGridPrefab = null;
    [Authored] SceneObject? trackSkinNotUnlockedYet = null;
    [Authored] TamberText? starCountLbl = null;
    [Authored] SceneObject verticalGroup = null!;

    readonly List<TrackSkinElement> spawnedSkinElements = [];
    bool hasHeader;

    public override RoosterQuery NewItems => UserTrackSkins.GetAnyNewRoosterWildcardQuery();
    /// <summary>
    /// Doubling leaves the lowest bit for the feature lock: a hash of 5 gives 10 while locked and
    /// 11 once unlocked. The value thus changes on unlocking even if the owned skins stay the same.
    /// </summary>
    protected override int OwnedHash =>
        new HashBuilder().AddInt(userTrackSkins.HashCode()) * 2 + (trackSkinSystem.IsTrackSkinFeatureUnlocked() ? 1 : 0);
    protected override bool CleansUp => featureFlags.CleanUpCustomisationSkins;

    protected override void Populate()
    {
        var isUnlocked = trackSkinSystem.IsTrackSkinFeatureUnlocked();
        GameObjectUtils.SetActiveIfExists(trackSkinNotUnlockedYet, !isUnlocked);
        // While locked, the skins are still listed if a star milestone is required; otherwise only
        // the notice is left.
        if (!isUnlocked && !ShowStarsNeeded()) return;
        var genres = liveOpsTrackSkinSettings.genres.OfType<SongGenreTemplate>().ToList();
        if (genres.Count == 0)
            AddTrackSkinsAndHeader(
                userTrackSkins.GetAllTrackSkinsWithNoGenre(), userTrackSkins.GetOwnedTrackSkinsWithNoGenre().Count, null);
        // A genre without skins gets neither header nor grid.
        foreach (var genre in genres)
            if (userTrackSkins.GetAllTrackSkinsForGenre(genre) is { Count: > 0 } skins)
                AddTrackSkinsAndHeader(skins, userTrackSkins.GetOwnedTrackSkinsForGenre(genre).Count, genre);
    }

    /// <summary>
    /// Returns whether a star milestone is required, not whether its number is known: a goal of 30
    /// is written out, while a goal of 0 empties the label and still returns true.
    /// </summary>
    bool ShowStarsNeeded()
    {
        var milestone = liveOpsTrackSkinSettings.unlockRequirement?.requirements.OfType<RequireStarMilestone>().FirstOrDefault();
        var stars = milestone?.starMilestone?.starsRequired ?? milestone?.orExactStarCount ?? 0;
        starCountLbl.TrySetUnlocalisedText(stars > 0 ? $"{Lang.Number(stars)}" : "");
        return milestone != null;
    }

    void AddTrackSkinsAndHeader(List<LiveOpsTrackSkinTemplate> skins, int owned, SongGenreTemplate? genre)
    {
        var heading = genre == null ? headerGlobalElementPrefab : headerGenreElementPrefab;
        if (heading)
        {
            var header = vantorFactory.InstantiateFromPrefab(heading, verticalGroup)!;
            header.SetGenre(genre);
            header.SetCount(owned, skins.Count);
            // Only the first header gets the id, so that a tutorial finds a single target.
            if (!hasHeader) header.SetFtueUiElementId("skins-top-header");
            hasHeader = true;
            header.Object.Active = true;
        }

        if (!elementPrefab) return;
        var grid = skinsGridPrefab ? vantorFactory.InstantiateFromPrefab(skinsGridPrefab, verticalGroup)! : verticalGroup;
        grid.Active = true;
        var standard = userTrackSkins.GetDefaultTrackSkinTemplate();
        // False sorts before true, so the default skin comes first. The sort is stable, and the
        // others keep their order.
        foreach (var skin in skins.OrderBy(skin => skin.id != standard?.id))
        {
            var element = vantorFactory.InstantiateFromPrefab(elementPrefab, grid)!;
            element.Object.Active = true;
            element.Setup(skin, genre, TrackSkinElementSelected);
            spawnedSkinElements.Add(element);
        }
    }

    void TrackSkinElementSelected(TrackSkinElement element)
    {
        screenManager.RequestDialog<TrackSkinPreviewDialog>(dialog => dialog.Setup(
            TrackSkinPreviewDialog.PreviewSource.customisationsScreen, element.Genre, element.TrackSkinTemplate!,
            onCloseCallback: UpdateSpawnedElements, onSelected: UpdateSpawnedElements));
        UpdateSpawnedElements();
    }

    protected override void UpdateSpawnedElements()
    {
        foreach (var element in spawnedSkinElements) element.UpdateState();
    }

    protected override void Clear()
    {
        // The children are copied first, because destroying one can change the collection being
        // walked. The locked notice is spared, as Populate only switches it on or off and can't
        // create it.
        foreach (var child in verticalGroup.Children.ToList())
            if (child != trackSkinNotUnlockedYet) child.Destroy();
        spawnedSkinElements.Clear();
        hasHeader = false;
    }
}
