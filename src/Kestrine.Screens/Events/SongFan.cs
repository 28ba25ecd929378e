/*
 * Builds one cover per distinct song from a prefab and spreads them around a middle point, the
 * chosen one upright and in front. Setup replaces the whole set and arranges it with a duration of
 * zero. After that, each cover reports its taps to Press, which either confirms the chosen cover
 * or chooses another and has Arrange move them. The list of covers and the chosen one are the
 * state these methods share.
 */
using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.Events;

/// <summary>Covers fanned like cards. A tap brings one to the front; a tap on that one confirms it.</summary>
public sealed class SongFan : UIElement
{
    const float ArrangeDuration = 0.22f;

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] SongFanCover coverPrefab = null!;
    /// <summary>Tells of the song in front.</summary>
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] float spacing = 276, drop = 26, tilt = 7, sizeBehind = 0.88f;

    readonly List<SongFanCover> covers = [];
    SongFanCover? chosen;

    public BeatmapTemplate? Chosen => chosen ? chosen.BeatmapTemplate : null;

    /// <summary>
    /// Only Press raises these, so a caller of Setup has to read Chosen itself afterwards.
    /// </summary>
    public event Action? ChosenChanged, Confirmed;

    [Inject]
    void HidePrefab() => coverPrefab.Object.Active = false;

    /// <param name="getMultiplier">How much more a play of the song pays.</param>
    public void Setup(IEnumerable<BeatmapTemplate> songs, Func<BeatmapTemplate, float>? getMultiplier = null)
    {
        List<BeatmapTemplate> distinct = [.. songs.Distinct()];
        var last = Chosen;
        foreach (var cover in covers) cover.Object.Destroy();
        covers.Clear();
        foreach (var song in distinct)
        {
            if (vantorFactory.InstantiateFromPrefab(coverPrefab, coverPrefab.Object.Parent) is not { } cover || !cover) continue;
            cover.Object.Active = true;
            cover.Setup(song, getMultiplier?.Invoke(song) ?? 1, Press);
            covers.Add(cover);
        }
        // Keeps the earlier song in front if it is still offered, and otherwise takes the middle:
        // index 2 of 5 covers, and also of 4. With no covers, the result is null.
        var known = covers.FindIndex(cover => cover.BeatmapTemplate == last);
        chosen = covers.ElementAtOrDefault(known < 0 ? covers.Count / 2 : known);
        Arrange(0);
    }

    void Press(SongFanCover cover)
    {
        if (cover == chosen)
        {
            Confirmed?.Invoke();
            return;
        }
        chosen = cover;
        Arrange(ArrangeDuration);
        ChosenChanged?.Invoke();
    }

    void Arrange(float duration)
    {
        if (Chosen is { } song) songInfoElement.Setup(song);
        for (var i = 0; i < covers.Count; i++)
        {
            // Four covers give -1.5, -0.5, 0.5 and 1.5. With the default values, an unchosen first
            // cover goes to x -414 and y -39, turned by 10.5 degrees.
            var (owner, fromMiddle) = (covers[i], i - (covers.Count - 1) / 2f);
            var (cover, rect, isChosen) = (owner.Object, owner.Rect!, owner == chosen);
            // Stops a move that is still running, or it would compete with the new one for the
            // same values.
            Tweens.KillAll(owner);
            Tweens.To(() => rect.AnchoredPosition, at => rect.AnchoredPosition = at, new(fromMiddle * spacing, isChosen ? 0 : -drop * MathF.Abs(fromMiddle)), duration).SetEase(Ease.OutBack).SetOwner(owner);
            Tweens.Turn(() => cover.LocalAngles, angles => cover.LocalAngles = angles, new(0, 0, isChosen ? 0 : -fromMiddle * tilt), duration).SetEase(Ease.OutBack).SetOwner(owner);
            Tweens.To(() => cover.LocalScale, scale => cover.LocalScale = scale, isChosen ? Vector3.One : new(sizeBehind, sizeBehind, 1), duration).SetEase(Ease.OutBack).SetOwner(owner);
        }
        if (chosen) chosen.Object.SiblingIndex = int.MaxValue;
    }
}
