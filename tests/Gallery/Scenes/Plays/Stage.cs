using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>The stage during a play whose streak keeps growing.</summary>
public class Stage : GalleryScene
{
    PlayStage stage = null!;
    int streak;

    protected virtual string Song => "glass_tides";
    protected virtual string? Skin => null;
    protected virtual void Dress(LiveOpsTrackSkinTemplate skin) { }
    public override float Duration => 8;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera()) { Song = Song, Skin = Skin, Dress = Dress };
        stage.Load([.. Enumerable.Range(0, 28)
            .Select(i => i % 8 == 5 ? Chart.Hold(4 + i, 5.5f + i, i % 3 + 1) : Chart.Tap(4 + i, i * 5 % 7 % 3 + 1))]);
    }

    public override void Update(float time)
    {
        if ((int)(time / 2) is var streak && streak > this.streak) stage.SetStreak(this.streak = streak);
        stage.Play(1.85 + time);
    }
}

/// <summary>The stage in warm colours.</summary>
public sealed class StageWarm : Stage
{
    protected override string Song => "tambora_sun";
}

/// <summary>The stage with a track skin that the player has won.</summary>
public sealed class StageInSkin : Stage
{
    protected override string? Skin => "tide";
}

/// <summary>The stage with a track skin that has its own pictures for the sky, the ground and the perfect line.</summary>
public sealed class StageInPictures : Stage
{
    protected override string? Skin => "tide";

    protected override void Dress(LiveOpsTrackSkinTemplate skin)
    {
        skin.topBgTexture = new(skin.Root) { id = "songs/moon_key/cover" };
        skin.bottomBgTexture = new(skin.Root) { id = "songs/wolf_doorbell/cover" };
        skin.perfectLineTexture = new(skin.Root) { id = "track/beat_line" };
    }
}

/// <summary>The stage with debug lines that show the track's layout.</summary>
public sealed class StageLines : Stage
{
    public override float Duration => 2;

    public override void Build()
    {
        DebugLines.Shown = true;
        base.Build();
    }
}
