namespace Kestrine.Play.Touch;

/// <summary>For as long as there is a play, its logger hears what comes from the device.</summary>
public sealed class GameInputController : IDiDestroyedHandler
{
    readonly InputController inputController;

    public GameInputController(InputController inputController, GameInputLogger logger, GameSetup gameSetup, IDiDestroyer destroyer)
    {
        this.inputController = inputController;
        destroyer.AddDestroyable(this);
        inputController.InputLogger = logger;
        logger.GotoRhythmGame(gameSetup);
        logger.InputControllerBegan();
    }

    public void OnDiDestroyed() => inputController.InputLogger = null;
}
