/*
 * Joins the input controller's listeners when it is made and hands touch starts, moves and ends to
 * the logger until it is destroyed.
 */
namespace Kestrine.Game.Play.Control;

/// <summary>Writes down a play's touches as they come in, before anybody makes something of them.</summary>
public sealed class GameInputController : InputListener, IDiDestroyedHandler
{
    readonly InputController inputController;
    readonly GameInputLogger logger;

    public GameInputController(InputController inputController, GameInputLogger logger, GameSetup gameSetup, IDiDestroyer destroyer)
    {
        (this.inputController, this.logger) = (inputController, logger);
        destroyer.AddDestroyable(this);
        inputController.AddInputListener(this);
        // The logger gets the setup before the first touch, although listening has begun: touches
        // are dispatched in the input controller's Update.
        logger.GotoRhythmGame(gameSetup);
        logger.InputControllerBegan();
    }

    public void OnDiDestroyed() => inputController.RemoveInputListener(this);

    public void OnTouchStart(TouchInput touchInput) => logger.TouchStartedAtImplementation(touchInput);
    public void OnDragStart(TouchInput touchInput) { }
    /// <summary>
    /// Resting fingers come through here, too, since stationary touches are dispatched as drag
    /// updates.
    /// </summary>
    public void OnDragUpdate(TouchInput touchInput) => logger.TouchMovedAtImplementation(touchInput);
    public void OnDragEnd(TouchInput touchInput) { }
    public void OnTouchEnd(TouchInput touchInput) => logger.TouchEndedAtImplementation(touchInput);
}
