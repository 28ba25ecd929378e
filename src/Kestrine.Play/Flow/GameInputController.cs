namespace Kestrine.Play.Flow;

/// <summary>Lets the device's input be logged as long as the play exists.</summary>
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
