namespace Vantor.Desktop.Graphics;

/// <summary>The area of the window in which the game's picture is shown, in pixels from the bottom left.</summary>
readonly record struct PictureArea(int X, int Y, int Width, int Height, int WindowWidth, int WindowHeight);
