namespace Kestrine.Play.Drawing;

/// <summary>
/// A part of a note. Its mesh can have any width and length without distorted ends, since only some bands of its length are stretched.
/// </summary>
public sealed class RhythmGameMeshElement : Component
{
    [Authored] NoteShape shape;
    [Authored] SplineMeshDontStretchArea[] dontStretchAreas = [];
    /// <summary>Elements with the same name have the same shape, and share the data about it.</summary>
    [Authored] string cacheName = "";
    [Authored] float widthScale = 1;
    [Authored] MeshRenderer? meshRenderer = null;
    [Authored] string colourOverridePropertyName = "_SolidColorOverride";
    [Authored] string colourPropertyName = "_SolidColor";

    [Inject] readonly RhythmGameMeshElementCache rhythmGameMeshElementCache = null!;

    readonly PropertyBlock materialPropertyBlock = new();
    RhythmGameMeshElementCacheData cacheData = null!;
    /// <summary>This element's own mesh, for a length that changes or that few notes have. Null while it uses a shared one.</summary>
    Mesh? own;
    Color baseColor = Color.White;
    float overrideColor;
    int solidColorId, solidColorOverrideId;

    public float WidthScale => widthScale;
    public string CacheName => cacheName;
    public MeshRenderer MeshRenderer => meshRenderer!;
    public IReadOnlyList<SplineMeshDontStretchArea> DontStretchAreas => dontStretchAreas;
    /// <summary>Describes how the mesh was last stretched. Null if it was never stretched around a fixed point.</summary>
    public MeshWithFractionOfMeshCenteredData? MFData { get; private set; }

    public Color Color
    {
        get => baseColor;
        set
        {
            baseColor = value;
            RefreshColor();
        }
    }

    public float Alpha { get => baseColor.A; set => Color = baseColor.WithAlpha(value); }

    /// <summary>0 shows the note's surface, tinted with <see cref="Color"/>. 1 shows a plain colour instead.</summary>
    public float OverrideColorFloat
    {
        get => overrideColor;
        set
        {
            if (overrideColor == value) return;
            overrideColor = value;
            materialPropertyBlock.Set(solidColorOverrideId, value);
        }
    }

    /// <summary>Despite its name, true shows the note's surface, and false a plain colour instead.</summary>
    public bool OverrideColor { get => overrideColor == 0; set => OverrideColorFloat = value ? 0 : 1; }

    public void RefreshColor() => materialPropertyBlock.Set(solidColorId, baseColor);

    public void SetMaterial(Material? material)
    {
        // If the material is missing, the old one is kept. The provider has already logged an error.
        if (material) MeshRenderer.SharedMaterial = material;
    }

    protected override void OnCreated() => FindParts();

    /// <summary>Reads the mesh, or the cached data about its shape. Called once, when the note's visual is created.</summary>
    public void Initialise()
    {
        FindParts();
        cacheData = rhythmGameMeshElementCache.GetOrCreateCache(this);
        own = null;
        MeshRenderer.SharedMesh = cacheData.OriginalMesh;
        Color = Color.White;
    }

    public RhythmGameMeshElementCacheData Analyse()
    {
        FindParts();
        return new(MeshRenderer.SharedMesh ? MeshRenderer.SharedMesh : NoteShapes.Build(shape), dontStretchAreas);
    }

    /// <summary>Discards the cached data about the shape, so that the next <see cref="Initialise"/> reads the mesh again.</summary>
    public void ForceReset() => rhythmGameMeshElementCache.RemoveCache(this);

    void FindParts()
    {
        if (solidColorId != 0) return;
        if (!meshRenderer) meshRenderer = TryGet(out MeshRenderer? found) ? found : Object.Add<MeshRenderer>();
        meshRenderer!.Overrides = materialPropertyBlock;
        solidColorId = Shader.Property(colourPropertyName);
        solidColorOverrideId = Shader.Property(colourOverridePropertyName);
    }

    // In a template, a mesh has its length along x, its width along z and its height along y.
    public static float GetProgressVectorValue(Vector3 vector) => vector.X;
    public static float GetSideVectorValue(Vector3 vector) => vector.Z;
    public static float GetHeightVectorValue(Vector3 vector) => vector.Y;

    public float GetScaleForWidth(float width) => widthScale * width / cacheData.MeshOriginalSize.Z;
    public float GetHeightForWidth(float width) => GetScaleForWidth(width) * cacheData.MeshOriginalSize.Y;
    public float GetLengthForWidth(float width) => GetScaleForWidth(width) * cacheData.MeshOriginalSize.X;
    /// <summary>Returns how far this element extends beyond another one on each side, for notes of this width.</summary>
    public float GetReachBeyond(RhythmGameMeshElement other, float width) => (widthScale - other.widthScale) * width / 2;
    public float GetOriginalMeshLength() => cacheData.MeshOriginalSize.Z;

    /// <summary>Returns the middle of an unstretchable band as a fraction of the mesh's length, or 0 if there is no such band.</summary>
    /// <param name="number">The band's number among the unstretchable ones, from 0.</param>
    public float GetCenterProgressFractionOfFixedArea(int number)
    {
        foreach (var area in cacheData.VertexAreas)
            if (area.IsNoStretchArea && number-- == 0) return area.StartFraction + area.FractionLength * 0.5f;
        return 0;
    }

    /// <summary>Creates a mesh of this width, with the original proportions of the shape.</summary>
    public void CreateMesh(float fullWidth, float upOffset) =>
        CreateMesh(fullWidth, GetLengthForWidth(fullWidth), upOffset);

    /// <summary>Creates a mesh centred on the object. Hundreds of notes have the same size, so they share one mesh.</summary>
    public void CreateMesh(float fullWidth, float progressSize, float upOffset)
    {
        var size = new Vector4(fullWidth, progressSize, upOffset, widthScale);
        if (!cacheData.Shaped.TryGetValue(size, out var mesh))
        {
            mesh = cacheData.OriginalMesh.Clone();
            cacheData.Shaped[size] = mesh;
            Shape(mesh, fullWidth, progressSize, upOffset);
        }
        MeshRenderer.SharedMesh = mesh;
    }

    /// <summary>Like CreateMesh, but the mesh isn't shared. It is meant for lengths that few notes have.</summary>
    public void CreateOwnMesh(float fullWidth, float progressSize, float upOffset) =>
        Shape(TakeOwn(), fullWidth, progressSize, upOffset);

    Mesh TakeOwn()
    {
        if (!own) own = cacheData.OriginalMesh.Clone();
        if (MeshRenderer.SharedMesh != own) MeshRenderer.Mesh = own;
        return own;
    }

    void Shape(Mesh mesh, float fullWidth, float progressSize, float upOffset)
    {
        var scale = GetScaleForWidth(fullWidth);
        var fixedSize = scale * cacheData.MeshOriginalSize.X * cacheData.TotalNoStretchFraction;
        var compression = Fit(progressSize, fixedSize);
        var stretched = cacheData.NumStretchAreas == 0 ? 0 : (progressSize - Math.Min(fixedSize, progressSize)) / cacheData.NumStretchAreas;

        var layout = new Layout(widthScale * fullWidth, scale, upOffset);
        var z = -progressSize / 2;
        foreach (var area in cacheData.VertexAreas)
        {
            var length = area.IsStretchArea ? stretched : area.FractionLength * cacheData.MeshOriginalSize.X * scale * compression;
            z = Place(mesh, area, z, length, layout);
        }
        Finish(mesh);
    }

    /// <summary>Creates a mesh with separate lengths before and after a fixed point, which lies at the object's position.</summary>
    /// <param name="fixedLocation">The fixed point, as a fraction of the original mesh's length.</param>
    public void CreateMeshWithFractionOfMeshCentered(
        float fixedLocation, float fullWidth, float progressSizeBefore, float progressSizeAfter, float upOffset)
    {
        var data = MFData ??= new();
        data.width = widthScale * fullWidth;
        data.scaleToApply = GetScaleForWidth(fullWidth);
        data.fullWidth = fullWidth;
        data.upOffset = upOffset;
        data.fixedLocationOnSourceMesh = fixedLocation;
        data.fixedLocationVertexAreaIndex = -1;
        data.numStretchAreasBefore = 0;
        data.numStretchAreasAfter = 0;
        var areas = cacheData.VertexAreas;
        for (var i = 0; i < areas.Length && data.fixedLocationVertexAreaIndex < 0; i++)
            if (areas[i].IsNoStretchArea && areas[i].StartFraction <= fixedLocation && fixedLocation <= areas[i].EndFraction)
                data.fixedLocationVertexAreaIndex = i;

        if (data.fixedLocationVertexAreaIndex >= 0)
        {
            var around = areas[data.fixedLocationVertexAreaIndex];
            float before = fixedLocation - around.StartFraction, after = around.EndFraction - fixedLocation;
            for (var i = 0; i < areas.Length; i++)
            {
                if (i == data.fixedLocationVertexAreaIndex) continue;
                var isBefore = i < data.fixedLocationVertexAreaIndex;
                if (areas[i].IsNoStretchArea && isBefore) before += areas[i].FractionLength;
                else if (areas[i].IsNoStretchArea) after += areas[i].FractionLength;
                else if (isBefore) data.numStretchAreasBefore++;
                else data.numStretchAreasAfter++;
            }
            data.nonStretchProgressBeforeFullSize = cacheData.MeshOriginalSize.X * before * data.scaleToApply;
            data.nonStretchProgressAfterFullSize = cacheData.MeshOriginalSize.X * after * data.scaleToApply;
        }
        AdjustMeshWithFractionOfMeshCentered(progressSizeBefore, progressSizeAfter);
    }

    /// <summary>Changes the mesh's lengths before and after its fixed point. Can be called in every frame.</summary>
    public void AdjustMeshWithFractionOfMeshCentered(float progressSizeBefore, float progressSizeAfter)
    {
        if (MFData is not { } data) return;
        if (data.fixedLocationVertexAreaIndex < 0)
        {
            Logger.WarnCh(
                "Interaction", "CreateMeshWithFractionOfMeshCentered fixedLocation:", data.fixedLocationOnSourceMesh,
                " was not in a fixedLocationVertexArea");
            CreateOwnMesh(data.fullWidth, progressSizeBefore + progressSizeAfter, data.upOffset);
            return;
        }
        var compression = Math.Min(
            Fit(progressSizeBefore, data.nonStretchProgressBeforeFullSize), Fit(progressSizeAfter, data.nonStretchProgressAfterFullSize));
        var stretchedBefore = data.numStretchAreasBefore == 0 ? 0
            : (progressSizeBefore - data.nonStretchProgressBeforeFullSize * compression) / data.numStretchAreasBefore;
        var stretchedAfter = data.numStretchAreasAfter == 0 ? 0
            : (progressSizeAfter - data.nonStretchProgressAfterFullSize * compression) / data.numStretchAreasAfter;

        var layout = new Layout(data.width, data.scaleToApply, data.upOffset);
        var mesh = TakeOwn();
        var z = -progressSizeBefore;
        var areas = cacheData.VertexAreas;
        for (var i = 0; i < areas.Length; i++)
        {
            var length =
                areas[i].IsNoStretchArea ? areas[i].FractionLength * cacheData.MeshOriginalSize.X * data.scaleToApply * compression
                : i < data.fixedLocationVertexAreaIndex ? stretchedBefore
                : stretchedAfter;
            z = Place(mesh, areas[i], z, length, layout);
        }
        Finish(mesh);
    }

    readonly record struct Layout(float Width, float Scale, float UpOffset);

    static float Fit(float size, float fixedSize) => fixedSize > 0 ? Math.Min(size / fixedSize, 1) : 1;

    float Place(Mesh mesh, VertexArea area, float start, float length, Layout layout)
    {
        var height = cacheData.MeshOriginalSize.Y * layout.Scale;
        var vertices = mesh.Vertices.Span;
        var fractions = cacheData.VertPositionFractions;
        var alongArea = cacheData.FractionOfVertInVertexArea;
        foreach (var vertex in area.VertIndexesInArea)
        {
            var fraction = fractions[vertex];
            vertices[vertex].Position = new(
                layout.Width * (0.5f - fraction.Z), height * fraction.Y + layout.UpOffset, start + length * alongArea[vertex]);
        }
        return start + length;
    }

    static void Finish(Mesh mesh)
    {
        mesh.RecalculateNormals();
        mesh.Apply();
    }
}
