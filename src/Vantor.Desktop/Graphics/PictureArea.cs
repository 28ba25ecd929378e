namespace Vantor.Desktop.Graphics;

/// <summary>Where in its window the game is seen, in pixels from the bottom left.</summary>
readonly record struct PictureArea(int X, int Y, int Width, int Height, int WindowWidth, int WindowHeight);
