namespace Kestrine.Play.Track;

/// <summary>The shadow beside the near part of the track. It makes the track stand out from the background.</summary>
public sealed class TrackDropShadow : TrackPart
{
    const int NUM_SEGMENTS = 32;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] float shadowHeight = 0.5f;
    [Authored] float trackCoveragePercentage = 0.6f;

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        var half = track.fullTrackWidth / 2;
        var k = 0;
        foreach (var point in track.GetPointsBestToVisuallyRepresentTrack(NUM_SEGMENTS, 1 - trackCoveragePercentage, 1))
        {
            Add(-half, 0);
            Add(-half - shadowHeight, 1);
            Add(half, 0);
            Add(half + shadowHeight, 1);
            if (k > 0) mesh.Indices.AddRange([k - 4, k, k - 3, k - 3, k, k + 1, k - 1, k + 3, k - 2, k - 2, k + 3, k + 2]);
            k += 4;

            void Add(float aside, float uv) =>
                mesh.Vertices.Add(new() { Position = point.position + point.side * aside, Color = Color.White, UV0 = new(uv) });
        }
        mesh.Apply();
        TrackBend.WidenBounds(mesh);
    }
}
