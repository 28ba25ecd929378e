/*
 * Hands out ribbon visuals to switch-hold notes and takes them back, behind one interface with two
 * implementations. Setup has to run before Get: it destroys the pooled ribbons of the previous
 * play and lets the mesh factory create new ones. Both pools pass each new ribbon through Return,
 * which parks it, hidden, under a shared root object, and Get makes it visible again. The dynamic
 * pool lends from two stacks, whereas the basic pool looks up the ribbon that was built for the
 * note's id.
 */
namespace Kestrine.Play.NoteVisuals.Ribbons;

public interface IRhythmGameSplineVisualPool
{
    /// <summary>Creates all ribbons that the play will need.</summary>
    void Setup(IReadOnlyList<ISwitchHoldInteraction> interactions);
    /// <summary>Returns null if all ribbons are in use.</summary>
    RhythmGameSplineVisual? Get(ISwitchHoldInteraction interaction);
    void Return(RhythmGameSplineVisual visual);
}

/// <summary>A pool with a few ribbons that all notes share. This is possible since the ribbons are bent again in every frame.</summary>
public sealed class RhythmGameSplineVisualPoolDynamic(
    RhythmGameSplineMeshFactory meshFactory, GameInteractionData gameInteractionData) : IRhythmGameSplineVisualPool
{
    const int NumPooledSplineMeshes = 4, NumPooledCPSplineMeshes = 1;

    /// <summary>
    /// Checkpoint ribbons have their own stack because they are created differently. An empty stack
    /// isn't refilled from the other: with four normal ribbons in use, a fifth normal note gets
    /// null even if the checkpoint ribbon is free.
    /// </summary>
    readonly Stack<RhythmGameSplineVisual> freeMeshes = [], cpMeshes = [];
    SceneObject? root;

    public void Setup(IReadOnlyList<ISwitchHoldInteraction> interactions)
    {
        foreach (var visual in freeMeshes.Concat(cpMeshes)) visual.Object.Destroy();
        freeMeshes.Clear();
        cpMeshes.Clear();
        if (interactions.Count == 0) return;
        meshFactory.Setup();
        // The root outlives a Setup, so later calls reuse it.
        if (!root) root = new("SplineMeshPool");
        Add(NumPooledSplineMeshes, isCheckpoint: false);
        // The checkpoint ribbon is created if at least one note is a checkpoint. Without one,
        // cpMeshes stays empty.
        if (interactions.Any(note => note.Interaction.IsCheckpoint)) Add(NumPooledCPSplineMeshes, isCheckpoint: true);
    }

    void Add(int count, bool isCheckpoint)
    {
        foreach (var visual in meshFactory.CreateMeshes(count, gameInteractionData.UseDeluxeInteractionGoldRim, isCheckpoint))
            Return(visual);
    }

    public RhythmGameSplineVisual? Get(ISwitchHoldInteraction interaction)
    {
        if (!(interaction.Interaction.IsCheckpoint ? cpMeshes : freeMeshes).TryPop(out var visual)) return null;
        visual.Object.Active = true;
        return visual;
    }

    public void Return(RhythmGameSplineVisual visual)
    {
        visual.Object.SetParent(root, keepWorldPlacement: false);
        visual.Object.Active = false;
        (visual.IsCheckpoint ? cpMeshes : freeMeshes).Push(visual);
    }
}

/// <summary>A pool with a separate ribbon for each note. The ribbons are bent only once, while the play loads.</summary>
public sealed class RhythmGameSplineVisualPoolBasic(
    RhythmGameSplineMeshFactory meshFactory, RhythmGameSplineVisualBuilder visualBuilder, GameInteractionData gameInteractionData)
    : IRhythmGameSplineVisualPool
{
    /// <summary>
    /// Keyed by the interaction's Info.Id, so ids have to be unique within a play. Entries stay
    /// here while their ribbon is in use.
    /// </summary>
    readonly Dictionary<int, RhythmGameSplineVisual> splineMeshes = [];
    SceneObject? root;

    public void Setup(IReadOnlyList<ISwitchHoldInteraction> interactions)
    {
        foreach (var visual in splineMeshes.Values) visual.Object.Destroy();
        splineMeshes.Clear();
        if (interactions.Count == 0) return;
        meshFactory.Setup();
        if (!root) root = new("SplineMeshPool");
        foreach (var note in interactions)
        {
            var visual = meshFactory.CreateMeshes(1, gameInteractionData.UseDeluxeInteractionGoldRim, note.Interaction.IsCheckpoint)[0];
            // The shape is built here since Get merely shows the ribbon. A note whose spline
            // changed after Setup would still get the old shape.
            visualBuilder.BuildSplineMesh(visual, note.InteractionSpline);
            Return(visual);
            splineMeshes[note.Interaction.Info.Id] = visual;
        }
    }

    public RhythmGameSplineVisual? Get(ISwitchHoldInteraction interaction)
    {
        // Null means here that Setup saw no note with this id, not that the ribbon is in use.
        if (!splineMeshes.TryGetValue(interaction.Interaction.Info.Id, out var visual)) return null;
        visual.Object.Active = true;
        return visual;
    }

    public void Return(RhythmGameSplineVisual visual)
    {
        visual.Object.SetParent(root, keepWorldPlacement: false);
        visual.Object.Active = false;
    }
}
