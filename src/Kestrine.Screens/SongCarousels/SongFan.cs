using Vantor.Animation;

namespace Kestrine.Screens.SongCarousels;

/// <summary>The card of a song in a fan. Only the card in front shows more than its cover.</summary>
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
/// Arranges covers like a fan of playing cards, with the current song in front. The element that shows the songs creates the cards.
/// </summary>
public sealed class SongCarouselBehaviourFan : SongCarouselBehaviourBase
{
    [Authored] SceneObject cards = null!;
    /// <summary>Replaces the fan if songs can only be listened to. While it is visible, the carousel changes songs by itself.</summary>
    [Authored] SceneObject? listInItsPlace = null;
    [Authored] float spacing = 276, drop = 26, tilt = 7, sizeBehind = 0.88f, arrangeDuration = 0.22f;
    [Authored] float TimeBetweenSongs = 8;

    protected override int FirstIndex => Beatmaps.Count / 2;
    protected override float TimeOnSong => TimeBetweenSongs;
    public override bool PlaysWhenSetUp => true;

    /// <summary>While the fan is visible, the current song doesn't change by itself, since the player chooses one there.</summary>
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

        // Cards that weren't visible before are placed without an animation.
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
