using System.Reflection;

namespace Vantor.Animation;

/// <summary>Plays clips on its object. When another clip starts, the previous one can fade out meanwhile.</summary>
public sealed class ClipPlayer : Component
{
    [Authored] public Clip[] Clips = [];
    [Authored] public bool PlayOnStart;

    Clip? current;
    ClipPose? pose, fadingPose;
    float time, fadingTime, fadeTime, fadeLength;

    public bool IsPlaying { get; private set; }
    /// <summary>The current clip, at first the first one in <see cref="Clips"/>. Setting another clip stops the animation.</summary>
    public Clip? Current
    {
        get
        {
            if (!current) current = Clips.Length > 0 ? Clips[0] : null;
            return current;
        }
        set
        {
            if (ReferenceEquals(current, value)) return;
            Stop();
            current = value;
            pose = null;
            time = 0;
        }
    }

    /// <summary>The time within the clip. Setting it immediately shows the clip's pose at that time, even if nothing is playing.</summary>
    public float ClipTime
    {
        get => time;
        set { time = value; Show(); }
    }

    /// <summary>The speed of playing, 1 by default. At 0, the pose stays the same. If negative, the clip runs backwards.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>
    /// Plays the clip with this name, or the current one if the name is null. Starts at the clip's beginning, or at its end if the speed is
    /// negative. Returns false if there is no such clip.
    /// </summary>
    public bool Play(string? clip = null, float fade = 0)
    {
        var next = clip is null ? Current : Find(clip);
        return next != null && Play(next, fade);
    }

    Clip? Find(string name) => Array.Find(Clips, c => c.Name == name || c.Name.EndsWith("/" + name, StringComparison.Ordinal));

    public bool Play(Clip clip, float fade = 0)
    {
        if (fade > 0 && pose is not null)
        {
            fadingPose = pose;
            fadingTime = time;
            fadeTime = 0;
            fadeLength = fade;
        }

        if (!ReferenceEquals(current, clip))
        {
            current = clip;
            pose = null;
        }

        time = Speed < 0 ? clip.Length : 0;
        IsPlaying = true;
        Show();
        return true;
    }

    /// <summary>Stops playing, and leaves all objects in their current pose.</summary>
    public void Stop()
    {
        IsPlaying = false;
        fadingPose = null;
    }

    protected override void OnStarted()
    {
        if (PlayOnStart) Play();
    }

    protected override void OnUpdate()
    {
        if (!IsPlaying || Current is not { } clip) return;
        float from = time, to = from + Time.Delta * Speed;
        if (fadingPose is not null)
        {
            fadeTime += Time.Delta;
            if (fadeTime >= fadeLength) fadingPose = null;
        }

        var isOver = !clip.Loop && (Speed > 0 ? to >= clip.Length : Speed < 0 && to <= 0);
        time = clip.Loop && clip.Length > 0 ? to - MathF.Floor(to / clip.Length) * clip.Length : Math.Clamp(to, 0, clip.Length);
        Show();
        if (isOver) Stop();
        if (Speed <= 0) return;
        RaiseEvents(clip, from, to);
        if (clip.Loop && to >= clip.Length) RaiseEvents(clip, 0, time);
    }

    void Show()
    {
        if (Current is not { } clip) return;
        fadingPose?.Apply(fadingTime);
        (pose ??= new ClipPose(clip, Object)).Apply(time, fadingPose is null ? 1 : fadeTime / fadeLength);
    }

    /// <summary>Calls the events between two times. Events at the very end of the clip are called when the end is reached.</summary>
    void RaiseEvents(Clip clip, float from, float to)
    {
        for (var i = 0; i < clip.Events.Count; i++)
            if (clip.Events[i] is var e && e.Time >= from && (e.Time < to || to >= clip.Length)) Call(e);
    }

    void Call(Clip.Event e)
    {
        Type[] parameters = e.Argument is null ? [] : [typeof(string)];
        foreach (var component in Object.Components)
        {
            var method = component.GetType().GetMethod(
                e.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, parameters);
            if (method is null) continue;
            method.Invoke(component, BindingFlags.DoNotWrapExceptions, null, e.Argument is null ? null : [e.Argument], null);
            return;
        }
        EngineLog.Warning($"Nothing on \"{Name}\" answers the clip event \"{e.Method}\".");
    }
}
