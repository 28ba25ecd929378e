namespace Kestrine.Play.Track;

/// <summary>Shows the song's cover on the track.</summary>
public sealed class TrackAlbumArt : TrackPart
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;

    [Authored] MeshRenderer meshRenderer = null!;
    [Authored] float bottomSplineTime = 1.2f;
    [Authored] float topSplineTime = 0.3f;
    [Authored] int numSplinePoints = 20;
    [Authored] float baseAlpha = 0.3f;
    [Authored] float fadeOutStart = 0.8f;

    protected override void OnCreated()
    {
        if (gameInteractionData.IsDeluxeMode || trackSkinProvider.Skin is not { showSongAlbumArt: true }) Object.Active = false;
        else base.OnCreated();
    }

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        BuildMesh(track);
        var material = meshRenderer.Material!;
        material.MainTexture = null;
        meshRenderer.Enabled = false;
        if (beatmap.SongTemplate.GetCover() is not { } cover) return;
        vantorFactory.LoadAsync<Texture>(cover, texture =>
        {
            if (!meshRenderer) return;
            material.MainTexture = texture;
            // Without a texture, the mesh would be white.
            meshRenderer.Enabled = texture;
        });
    }

    void BuildMesh(TrackSplineData track)
    {
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        float length = track.Spline.LengthPerSplineProgress, bottom = length * bottomSplineTime;
        var span = Math.Max(track.fullTrackWidth, bottom - length * topSplineTime);
        // The cover is square, but the mesh is longer than wide, so the cover's sides are cut off.
        float side = (span - track.fullTrackWidth) / span / 2, firstRow = 1 - Math.Max(1 / bottomSplineTime, 1);

        for (var i = 0; i < numSplinePoints; i++)
        {
            float way = i / (numSplinePoints - 1f), v = firstRow + (1 - firstRow) * way;
            var point = track.Spline.GetPointAtLength(bottom - span * way);
            var alpha = fadeOutStart >= 1 ? baseAlpha : baseAlpha * (1 - Math.Max(way - fadeOutStart, 0) / (1 - fadeOutStart));
            var half = point.side * track.fullTrackWidth / 2;
            var color = Color.White.WithAlpha(alpha);
            mesh.Vertices.Add(new() { Position = point.position - half, Color = color, UV0 = new(side, v) });
            mesh.Vertices.Add(new() { Position = point.position + half, Color = color, UV0 = new(1 - side, v) });
            var b = 2 * i + 1;
            if (i > 0) mesh.Indices.AddRange([b - 3, b - 1, b - 2, b - 2, b - 1, b]);
        }

        mesh.Apply();
        TrackBend.WidenBounds(mesh);
    }
}
