using System.Globalization;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;

namespace Kestrine.Screens.Profile;

/// <summary>Shows what a player has achieved and collected. Templates can omit parts of it.</summary>
public sealed class ProfileStatsElement : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] int numSongsToShow = 3;
    [Authored] GradeSummaryElement? gradeSummaryElement = null;
    [Authored] UIButton? medalBreakdownsInfoBtn = null;
    [Authored] ProfileStatsSubElement? normalElement = null, deluxeElement = null;
    [Authored] ProfileScreenStatElement? creationElement = null, emojiElement = null, avatarElement = null, trackSkinElement = null,
        callingCardElement = null, playsElement = null;
    [Authored] SongInfoElement? songElementPrefab = null;
    [Authored] UIRect? recentlyLikedSongsParent = null, mostPlayedSongsParent = null;
    /// <summary>Objects such as headings, which are visible only if there are songs in their list.</summary>
    [Authored] SceneObject? hasLikedSongs = null, hasPlayedSongs = null;

    readonly List<SongInfoElement> songElements = [];

    protected override void OnCreated()
    {
        GameObjectUtils.SetActiveIfExists(songElementPrefab, false);
        if (medalBreakdownsInfoBtn)
            medalBreakdownsInfoBtn.AddListener(() => screenManager.RequestDialog<ScoreToMedalsBreakdownInfoDialog>());
    }

    public void Setup(PublicProfileStatsData data)
    {
        if (gradeSummaryElement) gradeSummaryElement.SetupFor(data);
        if (normalElement) normalElement.Setup(data.NormalStats);
        if (deluxeElement) deluxeElement.Setup(data.DeluxeStats);
        if (creationElement)
        {
            if (data.CreationTime == default) creationElement.SetDash();
            else creationElement.SetLocalised(data.CreationTime.ToLocalTime().ToString("d", CultureInfo.CurrentCulture));
        }
        SetElement(emojiElement, data.Emojis);
        SetElement(avatarElement, data.ProfileImages);
        SetElement(trackSkinElement, data.TrackSkins);
        SetElement(callingCardElement, data.CallingCards);
        SetElement(playsElement, data.TotalPlays);

        foreach (var element in songElements) element.Object.Destroy();
        songElements.Clear();
        AddSongs(data.RecentlyLikedSongs, recentlyLikedSongsParent, hasLikedSongs);
        AddSongs(data.MostPlayedSongs, mostPlayedSongsParent, hasPlayedSongs);
    }

    static void SetElement(ProfileScreenStatElement? element, int count)
    {
        if (element) element.SetCount(count);
    }

    void AddSongs(List<BeatmapTemplate> beatmaps, UIRect? parent, SceneObject? hasSongs)
    {
        GameObjectUtils.SetActiveIfExists(hasSongs, beatmaps.Count > 0 && numSongsToShow > 0);
        if (!parent || !songElementPrefab) return;
        foreach (var beatmap in beatmaps.Take(numSongsToShow))
        {
            var element = vantorFactory.InstantiateFromPrefab(songElementPrefab, parent.Object)!;
            element.Object.Active = true;
            element.Setup(beatmap);
            songElements.Add(element);
        }
    }

    public void RefreshGlobalRanks()
    {
        if (normalElement) normalElement.RefreshGlobalRanks();
        if (deluxeElement) deluxeElement.RefreshGlobalRanks();
    }
}
