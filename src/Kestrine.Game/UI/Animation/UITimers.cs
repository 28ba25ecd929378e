namespace Kestrine.Game.UI.Animation;

/// <summary>The clock that the looping animations of all screens share. It runs on while the game is paused or slowed down.</summary>
public static class UITimers
{
    public static float GlobalTimer => (float)Time.Unscaled;
}
