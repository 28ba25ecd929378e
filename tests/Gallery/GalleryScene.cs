namespace Gallery;

/// <summary>
/// A scene of the gallery. To add one, write a class: its name is the scene's name. <c>dotnet run --project tests/Gallery -- NAME</c> opens
/// a scene in a window; tests draw every scene without one.
/// </summary>
public abstract class GalleryScene
{
    /// <summary>
    /// The date in all scenes that don't choose another. Events, seasons and offers follow the calendar, and this Thursday has some of
    /// each.
    /// </summary>
    public static readonly DateTime Day = new(2026, 12, 24, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>Pictures of the scene are spread over this many seconds. 0 for a scene in which nothing moves.</summary>
    public virtual float Duration => 2;

    /// <summary>Creates the scene's objects.</summary>
    public abstract void Build();

    /// <summary>Resets what the scene has changed for the whole process.</summary>
    public virtual void Clean() { }

    readonly PriorityQueue<Action, float> planned = new();

    /// <summary>Schedules an action, which runs once when the scene has reached this time in seconds.</summary>
    protected void At(float time, Action act) => planned.Enqueue(act, time);

    /// <summary>
    /// Called before every frame. Scenes move their objects here, or touch them with <see cref="Input.Inject(int, TouchPhase, Vector2,
    /// double)"/>.
    /// </summary>
    public virtual void Update(float time)
    {
        while (planned.TryPeek(out var act, out var due) && time >= due)
        {
            planned.Dequeue();
            act();
        }
    }

    public static IReadOnlyDictionary<string, Func<GalleryScene>> All { get; } = typeof(GalleryScene).Assembly.GetTypes()
        .Where(t => t.IsSubclassOf(typeof(GalleryScene)) && !t.IsAbstract)
        .OrderBy(t => t.Name)
        .ToDictionary(
            t => t.Name, t => (Func<GalleryScene>)(() => (GalleryScene)Activator.CreateInstance(t)!), StringComparer.OrdinalIgnoreCase);

    /// <summary>Runs frames until the condition is true.</summary>
    public static void Await(Func<bool> condition) => Eventually.Await(condition, Engine.Frame, "What the scene waits for never came.");

    /// <summary>Returns the number of stars that the configuration requires for a milestone.</summary>
    protected static int StarsOf(string milestone) =>
        Array.Find(Config.GameConfig.StarMilestones, row => row.idLabel == milestone)!.starsRequired;

    /// <summary>Adds a camera at this position, looking along +z.</summary>
    protected static Camera AddCamera(Vector3 position, Action<Camera>? prepare = null)
    {
        var o = new SceneObject("Camera") { LocalPosition = position };
        return o.Add<Camera>(c =>
        {
            c.ClearColor = Color.FromRgba(0x120B2EFF);
            prepare?.Invoke(c);
        });
    }
}
