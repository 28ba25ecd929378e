using System.Numerics;
using Vantor.Tests.Core;
using Vantor.UI;

namespace Vantor.Tests.UI;

/// <summary>Provides a canvas of 720 by 1280 units, and a finger.</summary>
public abstract class UIFixture : EngineTest
{
    protected readonly Canvas Canvas;
    protected readonly EventDispatcher Dispatcher;

    protected UIFixture()
    {
        Canvas = new SceneObject("Canvas").Add<Canvas>();
        Dispatcher = new SceneObject("Events").Add<EventDispatcher>();
    }

    /// <summary>
    /// Adds a rectangle. Its position is the distance of its bottom left corner from that of the parent, or of the canvas if there is no
    /// parent.
    /// </summary>
    protected UIRect Add(string name, float x, float y, float width, float height, UIRect? parent = null)
    {
        var rect = new SceneObject(name, (parent ? parent : Canvas.Rect).Object).Add<UIRect>();
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = Vector2.Zero;
        rect.AnchoredPosition = new(x, y);
        rect.SizeDelta = new(width, height);
        return rect;
    }

    protected T Add<T>(string name, float x, float y, float width, float height, UIRect? parent = null) where T : Component, new() =>
        Add(name, x, y, width, height, parent).Object.Add<T>();

    protected static void Touch(TouchPhase phase, float x, float y, int finger = 1)
    {
        Input.Inject(finger, phase, new(x, y));
        Engine.Frame();
    }

    protected static void Tap(float x, float y, int finger = 1)
    {
        Touch(TouchPhase.Began, x, y, finger);
        Touch(TouchPhase.Ended, x, y, finger);
    }
}
