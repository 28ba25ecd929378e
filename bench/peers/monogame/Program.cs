/*
 * Opens a window of 720 by 1280, draws a picture and a line of text once, reports it on the
 * console and quits.
 */
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

using var first = new FirstFrame();
first.Run();

sealed class FirstFrame : Game
{
    readonly GraphicsDeviceManager graphics;
    SpriteBatch sprites = null!;
    Texture2D picture = null!;
    SpriteFont font = null!;

    public FirstFrame()
    {
        // The manager registers itself with the game, so it has to exist before Run creates the
        // graphics device.
        graphics = new(this) { PreferredBackBufferWidth = 720, PreferredBackBufferHeight = 1280 };
        Content.RootDirectory = "Content";
    }

    protected override void LoadContent()
    {
        sprites = new(GraphicsDevice);
        picture = Content.Load<Texture2D>("picture");
        font = Content.Load<SpriteFont>("font");
    }

    protected override void Draw(GameTime time)
    {
        GraphicsDevice.Clear(Color.Black);
        sprites.Begin();
        sprites.Draw(picture, new Vector2(100, 100), Color.White);
        sprites.DrawString(font, "Tap to begin", new(100, 600), Color.White);
        sprites.End();
    }

    protected override void EndDraw()
    {
        // The base method presents the frame, so the line is printed only after that.
        base.EndDraw();
        Console.WriteLine("drawn");
        Exit();
    }
}
