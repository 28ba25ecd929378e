/*
 * Loads sixteen taps into a PlayStage once, and then only moves the shown position from 3 to 5,
 * past the first tap at 4.
 */
using Gallery.Play;
using Kestrine.Game.Play.Notes;

namespace Gallery.Scenes;

/// <summary>The track at the concert, without notes being played.</summary>
public sealed class Stage : GalleryScene
{
    PlayStage _stage = null!;

    public override float Duration => 2;

    public override void Build()
    {
        _stage = new(PlayStage.AddCamera());
        // The second number stays within 1 to 3 and looks irregular: 1, 3, 1, 2, 1, 2, 3, and then
        // the same again.
        _stage.Load([.. Enumerable.Range(0, 16).Select(i => Chart.Tap(4 + i, i * 5 % 7 % 3 + 1))]);
    }

    public override void Update(float time) => _stage.Show(3 + time);
}
