using Vantor.Animation;

namespace Kestrine.Screens.SongCarousels;

/// <summary>A song's card in a fan. Only the one in front shows more than its cover.</summary>
public abstract class SongFanCard : UIElement
{
    [Authored] UIRect cover = null!;
    [Authored] SceneObject[] shownInFront = [];

    public BeatmapTemplate? BeatmapTemplate { get; protected set; }
    public UIRect Cover => cover;

    public void SetInFront(bool isInFront)
    {
        foreach (var part in shownInFront) part.Active = isInFront;
    }
}

/// <summary>
/// Covers fanned like cards, with the song in focus in front. The cards are created by the element that shows the songs; this behaviour
/// only arranges them.
/// </summary>
public sealed class SongCarouselBehaviourFan : SongCarouselBehaviourBase
{
    [Authored] SceneObject cards = null!;
    /// <summary>Replaces the fan for songs that can only be listened to. While it is shown, the focus moves on by itself.</summary>
    [Authored] SceneObject? listInItsPlace = null;
    [Authored] float spacing = 276, drop = 26, tilt = 7, sizeBehind = 0.88f, arrangeDuration = 0.22f;
    [Authored] float TimeBetweenSongs = 8;

    protected override int FirstIndex => Beatmaps.Count / 2;
    protected override float TimeOnSong => TimeBetweenSongs;
    public override bool PlaysWhenSetUp => true;

    /// <summary>The focus doesn't move by itself while the player chooses a song in the fan.</summary>
    public override void DoUpdate()
    {
        if (listInItsPlace && listInItsPlace.ActiveInHierarchy) base.DoUpdate();
    }

    protected override void Show()
    {
        foreach (var card in cards.GetAllInChildren<SongFanCard>())
        {
            var place = FindPlace(card.BeatmapTemplate);
            if (place >= 0) Arrange(card, place - (Beatmaps.Count - 1) / 2f, Beatmaps[place] == CurrentBeatmap);
        }
    }

    void Arrange(SongFanCard card, float fromMiddle, bool isInFront)
    {
        var rect = card.Cover;
        var cover = card.Cover.Object;
        Tweens.KillAll(card);
        card.SetInFront(isInFront);
        if (isInFront) card.Object.SiblingIndex = int.MaxValue;

        // New cards are put in their places without an animation.
        var duration = cover.ActiveInHierarchy ? arrangeDuration : 0;
        Tweens.To(
            () => rect.AnchoredPosition, at => rect.AnchoredPosition = at,
            new(fromMiddle * spacing, isInFront ? 0 : -drop * MathF.Abs(fromMiddle)), duration).SetEase(Ease.OutBack).SetOwner(card);
        Tweens.Turn(
            () => cover.LocalAngles, angles => cover.LocalAngles = angles, new(0, 0, isInFront ? 0 : -fromMiddle * tilt),
            duration).SetEase(Ease.OutBack).SetOwner(card);
        Tweens.To(
            () => cover.LocalScale, scale => cover.LocalScale = scale, isInFront ? Vector3.One : new(sizeBehind, sizeBehind, 1),
            duration).SetEase(Ease.OutBack).SetOwner(card);
    }
}
