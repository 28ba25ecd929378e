/*
 * Starts a song under a changed tutorial requirement, waits for the first state change of the
 * game, and hands the song to a bot. The bot leaves the first note to Update, which presses the
 * keys itself once the game waits for input.
 */
using Kestrine.Screens.Shell;

namespace Gallery.Scenes.Plays;

/// <summary>A new player's first song, which waits until the first note is hit, and then counts down to the next ones.</summary>
public sealed class FirstSong : GalleryScene
{
    Bot bot = null!;

    public override float Duration => 12;

    public override void Build()
    {
        var tutorials = Kestrine.Game.Configuration.Config.GameConfig.FtueConfig;
        tutorials.gameplayFirstSongInteractiveTutorialRequirement = tutorials.songCollectionUnlockedReq;
        GameStart.PlaySong("glass_tides");
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        DiContainer container = DiSceneContext.Current!.Container;
        var first = container.Resolve<GameInteractionController>()!.Interactions[0];
        // A null error marks the first note as the one not to play; 0 is a hit without deviation.
        bot = new(container) { Error = note => note == first ? null : 0 };
    }

    public override void Update(float time)
    {
        bot.Play();
        if (time < 8 || bot.Controller.CurrentState != GameControllerState.WaitingForInputOnInteractions) return;
        // Lane indices 0, 1 and 2 select A, S and D.
        foreach (var note in bot.Controller.InteractionsRequiringInput)
            Input.Inject(new[] { Key.A, Key.S, Key.D }[note.Info.FirstLaneIndex], true);
    }
}
