namespace Kestrine.Play.Flow;

/// <summary>For as long as there is a play, its logger hears what comes from the device.</summary>
public sealed class GameInputController : IDiDestroyedHandler
{
    readonly iInputControllerImplementation inputImplementation;

    public GameInputController(
        iInputControllerImplementation inputImplementation, GameInputLogger logger, GameSetup gameSetup, IDiDestroyer destroyer)
    {
        this.inputImplementation = inputImplementation;
        destroyer.AddDestroyable(this);
        inputImplementation.SetLogger(logger);
        logger.GotoRhythmGame(gameSetup);
        logger.InputControllerBegan();
    }

    public void OnDiDestroyed() => inputImplementation.SetLogger(null);
}
