using static Kestrine.Play.NoteVisuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>The visible body of a switch hold. While its note is visible, it borrows a ribbon from the pool.</summary>
public sealed class RhythmGameSplineVisualElement : Component, INoteLook
{
    static readonly Color litCore = new(1, 0.86f, 0.62f);

    [Inject] readonly RhythmGameMaterialProvider materialProvider = null!;
    [Inject] readonly IRhythmGameSplineVisualPool splineVisualPool = null!;
    [Inject] readonly RhythmGameSplineVisualBuilder visualBuilder = null!;

    RhythmGameSplineVisual? splineVisual;
    float alpha = 1;

    public bool IsActive => splineVisual;
    /// <summary>The arrow at the note's end, or null if the note doesn't end in a swipe.</summary>
    public FlickArrow? Arrow { get; set; }

    public bool HazeMeshEnabled
    {
        get => splineVisual && splineVisual.HazeMesh.SceneObject.Active;
        set
        {
            if (splineVisual) splineVisual.HazeMesh.SceneObject.Active = value;
        }
    }

    /// <summary>The colour of the rim, which is gold by default.</summary>
    public Color RimColor
    {
        set
        {
            if (splineVisual) Show(splineVisual.RimMesh, value, 0);
        }
    }

    public void SetHazeColour(Color color)
    {
        if (splineVisual) splineVisual.HazeMesh.Properties.Set(HazeTintPropertyId, color);
    }

    /// <summary>Reserves memory for one child object, the ribbon.</summary>
    protected override void OnCreated() => Object.ReserveChildren(1);

    /// <summary>
    /// Called in every frame. Updates the note's ribbon, or takes one from the pool if the note has none yet. Returns true only if a ribbon
    /// was taken.
    /// </summary>
    public bool Follow(SwitchInteraction note, double songTime)
    {
        // The previous note may have left this object hidden.
        Object.Active = note.Spline.IsValid;
        if (!splineVisual) return ActivateForInteraction(note, songTime, note.TouchSplineTime);
        UpdateBuildSplineMesh(note, songTime, note.TouchSplineTime);
        return false;
    }

    /// <summary>Borrows a ribbon for the note. Returns false if none is free.</summary>
    public bool ActivateForInteraction(ISwitchHoldInteraction interaction, double songTime, double touchSplineTime)
    {
        splineVisual = splineVisualPool.Get(interaction);
        if (!splineVisual) return false;
        splineVisual.Object.SetParent(Object, keepWorldPlacement: false);
        splineVisual.Object.LocalPosition = Vector3.Zero;
        splineVisual.Object.LocalRotation = Quaternion.Identity;
        for (var i = 0; i < splineVisual.Object.Children.Count; i++) splineVisual.Object.Children[i].Layer = Object.Layer;

        // Where ribbons cross, the one that comes later in the song lies below.
        var crosses = interaction.Interaction.Info.SwitchHoldOverlapsWithAnother;
        var depth = crosses ? 0.4f * (1 - Math.Clamp(interaction.Interaction.Info.BeatIndexAsProgressOfSong, 0, 1)) : 0;
        // Ribbons that don't cross others are sorted like tiles: each note covers the one before it.
        var place = crosses ? 0 : interaction.Interaction.Info.Id;
        Prepare(
            splineVisual.BaseMesh,
            crosses ? RhythmGameMaterialType.InteractionBendySwitchHoldBaseDepth : RhythmGameMaterialType.InteractionBendySwitchHoldBase,
            depth, place);
        if (splineVisual.RimMesh != null)
            Prepare(
                splineVisual.RimMesh,
                crosses ? RhythmGameMaterialType.InteractionBendySwitchHoldRimDepth : RhythmGameMaterialType.InteractionBendySwitchHoldRim,
                depth, place);
        splineVisual.InnerMesh.Properties.Set(DepthValueOffsetPropertyId, depth);
        Reset();
        // The glow is enabled before the update, which skips inactive glows. Otherwise it would be visible at the previous note's place for
        // a frame.
        HazeMeshEnabled = true;
        UpdateBuildSplineMesh(interaction, songTime, touchSplineTime);
        return true;
    }

    void Prepare(RhythmGameSplineVisual.Submesh submesh, RhythmGameMaterialType type, float depth, int place)
    {
        submesh.MeshRenderer.SortingOrder = place;
        if (materialProvider.GetMaterial(type) is { } material) submesh.MeshRenderer.SharedMaterial = material;
        submesh.Properties.Set(DepthValueOffsetPropertyId, depth);
    }

    /// <summary>Restores the look of an untouched note.</summary>
    public void Reset()
    {
        if (!splineVisual) return;
        Show(splineVisual.BaseMesh, Color.White, 0);
        Show(splineVisual.InnerMesh, Color.White, 0);
        Show(splineVisual.RimMesh, RhythmGameSplineMeshFactory.Gold, 0);
        SetForAll(InteractionFadeEndTimePropertyId, (float)SwitchHoldSpline.NoTouch);
        Alpha = 1;
    }

    public void UpdateBuildSplineMesh(ISwitchHoldInteraction interaction, double songTime, double touchSplineTime)
    {
        if (!splineVisual || interaction.InteractionSpline.Spline is not { IsValid: true } spline) return;
        visualBuilder.UpdateSplineMesh(splineVisual, interaction.InteractionSpline, songTime, touchSplineTime);
        var info = interaction.Interaction.Info;
        var lead = interaction.InteractionSpline.GetStartBufferDuration();
        SetForAll(SpeedPropertyId, info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits);
        if (interaction.IsTouching)
            SetForAll(InteractionFadeEndTimePropertyId, (float)Math.Min(touchSplineTime, info.EndExecuteTime - lead));
        // The inner strip and the glow fade out shortly before the last beat.
        var left = lead > 0 ? (float)Math.Clamp((spline.IntermediateBeatsEndTime - lead - touchSplineTime) / lead, 0, 1) : 1;
        splineVisual.InnerMesh.Properties.Set(InteractionAlphaPropertyId, left * alpha);
        splineVisual.HazeMesh.Properties.Set(InteractionAlphaPropertyId, left * alpha);
    }

    public float Alpha
    {
        set
        {
            alpha = value;
            Arrow?.Alpha = value;
            if (splineVisual) SetForAll(InteractionAlphaPropertyId, value);
        }
    }

    public void Flash(bool lightsTile)
    {
        if (!lightsTile) return;
        Arrow?.Flash();
        if (!splineVisual) return;
        Show(splineVisual.BaseMesh, Color.White, 1, shatters: true);
        Show(splineVisual.InnerMesh, litCore, 1);
        Show(splineVisual.RimMesh, Color.White, 1, shatters: true);
    }

    public void ShowMissed(Color color)
    {
        if (!splineVisual) return;
        Show(splineVisual.BaseMesh, color, 1);
        Show(splineVisual.InnerMesh, color, 1);
        Show(splineVisual.RimMesh, color, 1);
    }

    static void Show(RhythmGameSplineVisual.Submesh? submesh, Color color, float overrideColor, bool shatters = false)
    {
        submesh?.Properties.Set(ShatterPropertyId, shatters ? 1 : 0);
        submesh?.Properties.Set(SolidColorId, color);
        submesh?.Properties.Set(SolidColorOverrideId, overrideColor);
    }

    void SetForAll(int property, float value)
    {
        splineVisual!.BaseMesh.Properties.Set(property, value);
        splineVisual.InnerMesh.Properties.Set(property, value);
        splineVisual.HazeMesh.Properties.Set(property, value);
        splineVisual.RimMesh?.Properties.Set(property, value);
    }

    public void Cleanup()
    {
        if (splineVisual) splineVisualPool.Return(splineVisual);
        splineVisual = null;
    }
}
