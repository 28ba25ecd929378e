namespace Kestrine.Play.Track;

/// <summary>Creates the meshes of the lanes, as strips side by side. Their points are closer together where the track bends down.</summary>
static class TrackMesh
{
    const int NUM_TRACK_POINTS_IN_LENGTH = 20;
    /// <summary>
    /// The outer lanes can also be touched beside the track, up to this distance from the lane's centre, in half lane widths.
    /// </summary>
    const float COLLIDER_SIDE_EXTENSION = 10;

    public static void Build(Mesh visual, Mesh collider, TrackSplineData track, TrackSplineBeatmapData lanes, Func<float, Color> colorAt)
    {
        visual.Clear();
        collider.Clear();
        var points = track.GetPointsBestToVisuallyRepresentTrack(NUM_TRACK_POINTS_IN_LENGTH);
        var count = lanes.NumLanes;
        for (var lane = 0; lane < count; lane++)
        {
            var first = visual.Vertices.Count;
            for (var row = 0; row < points.Count; row++)
            {
                var point = points[row];
                Vector3 center = lanes.GetInteractionPointOnLane(point, lane), half = point.side * lanes.LaneWidth / 2;
                var color = colorAt(point.progress);
                Vertex left = At(center - half, lane), right = At(center + half, lane + 1);
                visual.Vertices.AddRange([left, right]);
                if (lane == 0) left.Position = center - half * COLLIDER_SIDE_EXTENSION;
                if (lane == count - 1) right.Position = center + half * COLLIDER_SIDE_EXTENSION;
                collider.Vertices.AddRange([left, right]);
                if (row == points.Count - 1) continue;
                var a = first + 2 * row;
                visual.Indices.AddRange([a, a + 1, a + 2, a + 1, a + 3, a + 2]);

                Vertex At(Vector3 position, int side) =>
                    new() { Position = position, Normal = point.normal, Color = color, UV0 = new(side / (float)count, 1 - point.progress) };
            }
        }
        collider.Indices.AddRange(visual.Indices.Span);
        visual.Apply();
        collider.Apply();
    }
}
