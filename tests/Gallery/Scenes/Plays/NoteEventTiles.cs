using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>
/// Notes that count for an event, during a long streak. The taps show the event's icon, and all notes have a rim in its colour.
/// </summary>
public sealed class NoteEventTiles : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 1;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera()) { Mark = note => note.SetTotaliseEventTile() };
        stage.Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate
        {
            tileIcon = new() { id = "icons/gem" }, tileRimColour = unchecked((int)0x6CF5C2FF),
        };
        stage.Load(
            Chart.Tap(5, 1), Chart.Tap(5, 2, FlickDirection.Up), Chart.Hold(5.5f, 7, 3), Chart.Hold(6, 7.5f, 1, FlickDirection.Right),
            Chart.Tap(6.5f, 2));
        stage.SetStreak(4, instant: true);
    }

    public override void Update(float time) => stage.Play(2.3 + time);
}
