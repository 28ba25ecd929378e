namespace Quillon.UI.Flow;

/// <summary>Shows several sprites one after another, as an animation.</summary>
public class AnimatedExtension : FlowImageMutator
{
    [Authored] List<Sprite> sprites = [];
    [Authored] float framesPerSecond = 30;
    [Authored] bool loop = true;
    [Authored] bool autoPlay = true;
    [Authored] bool randomStartFrame;
    float timer;
    int frame;

    public List<Sprite> Sprites => sprites;
    /// <summary>Whether the animation is playing. This stays true on the last frame of an animation that doesn't loop.</summary>
    public bool IsPlaying { get; private set; }

    protected override void OnCreated()
    {
        timer = 1 / framesPerSecond;
        if (autoPlay) Play();
    }

    public void Play()
    {
        if (IsPlaying) return;
        IsPlaying = true;
        frame = randomStartFrame && sprites.Count > 0 ? Random.Shared.Next(sprites.Count) : 0;
    }

    public void Stop() => IsPlaying = false;

    public void SetFrame(int frameIndex)
    {
        if (sprites.Count == 0) return;
        IsPlaying = false;
        frame = Math.Clamp(frameIndex, 0, sprites.Count - 1);
        Sprite = sprites[frame];
    }

    /// <summary>Shows the frame at this fraction of the animation: 0 is the first, 1 the last.</summary>
    public void SetFrame(float frameRatio) => SetFrame((int)MathF.Round((sprites.Count - 1) * frameRatio));

    protected override void OnUpdate()
    {
        if (!IsPlaying || frame >= sprites.Count || framesPerSecond <= 0) return;
        if (timer > 0)
        {
            timer -= Time.Delta;
            return;
        }

        while (timer <= 0)
        {
            timer += 1 / framesPerSecond;
            frame++;
            if (frame < sprites.Count) continue;
            if (!loop) break;
            frame = 0;
        }

        Sprite = sprites[Math.Min(frame, sprites.Count - 1)];
    }

    public override void OnPopulateMesh(MeshBuilder toFill) { }
}
