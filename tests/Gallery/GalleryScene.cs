namespace Gallery;

/// <summary>
/// Something to look at. To add one, write a class: its name is the scene's name. A person opens it with
/// <c>dotnet run --project tests/Gallery -- NAME</c>; tests draw every scene without a window.
/// </summary>
public abstract class GalleryScene
{
    /// <summary>Events, seasons and offers follow the calendar: this Thursday has some of each. Scenes may choose another.</summary>
    public static readonly DateTime Day = new(2026, 12, 24, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>Seconds of motion that the film strip covers; 0 for things that stand still.</summary>
    public virtual float Duration => 2;

    /// <summary>Puts the objects into the scene.</summary>
    public abstract void Build();

    /// <summary>Puts back what the scene has changed for the whole process.</summary>
    public virtual void Clean() { }

    readonly PriorityQueue<Action, float> planned = new();

    /// <summary>Plans something that happens once, when the scene comes to that time.</summary>
    protected void At(float time, Action act) => planned.Enqueue(act, time);

    /// <summary>
    /// Called before every frame, to move things, or to touch them with <see cref="Input.Inject(int, TouchPhase, Vector2, double)"/>.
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

    /// <summary>Runs frames until something holds.</summary>
    public static void Await(Func<bool> condition) => Eventually.Await(condition, Engine.Frame, "What the scene waits for never came.");

    /// <summary>Returns how many stars a milestone requires, however that is tuned.</summary>
    protected static int StarsOf(string milestone) =>
        Array.Find(Config.GameConfig.StarMilestones, row => row.idLabel == milestone)!.starsRequired;

    /// <summary>A camera for the scene, looking along +z from here.</summary>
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
