namespace Quillon.UI.Scenery;

/// <summary>
/// Draws light rays that seem to come from its object, past the objects on some layers. A second camera draws only these layers into a
/// small texture. An effect on the main camera then stretches the texture away from the rays' origin.
/// </summary>
public sealed class GodLightSource : Component
{
    const float SmallestMove = 1e-10f;
    static readonly int originId = Shader.Property("_GodOrigin"), texId = Shader.Property("_GodTex");

    [Authored] bool updating = false;
    [Authored] int godLayers = 2;
    [Authored] float resolutionScale = 0.3f;
    [Authored] Material imageEffect = null!;

    Vector3 storedPos;
    /// <summary>The layers that the main camera doesn't draw while this component is enabled.</summary>
    int takenLayers;
    Camera? mainCam, godCam;
    RenderTexture? rt;
    GodExtrusionCameraEffect? camEffect;

    internal static void Publish(Vector3 origin) => Shader.SetGlobal(originId, new Vector4(origin, 0));

    protected override void OnStarted()
    {
        mainCam = MainCamera.Find(orTheOnly: true);
        if (mainCam) CreateGodCamera(mainCam);
        storedPos = Object.Position;
        Publish(storedPos);
    }

    void CreateGodCamera(Camera main)
    {
        rt = new(Math.Max(1, (int)(resolutionScale * Display.Width)), Math.Max(1, (int)(resolutionScale * Display.Height)), depth: false);
        godCam = new SceneObject("God Camera", main.Object).Add<Camera>(camera =>
        {
            camera.FieldOfView = main.FieldOfView;
            camera.LayerMask = godLayers;
            camera.ClearColor = Color.Black;
            camera.Target = rt;
            // This camera draws before the main one, so that the effect shows the picture of the same frame.
            camera.Order = main.Order - 1;
        });

        takenLayers = main.LayerMask & godLayers;
        main.LayerMask &= ~godLayers;

        imageEffect.Properties.Set(texId, rt);
        camEffect = main.Object.Add<GodExtrusionCameraEffect>(effect =>
        {
            effect.godRT = rt;
            effect.material = imageEffect;
        });
    }

    protected override void OnUpdate()
    {
        if (updating)
        {
            var position = Object.Position;
            if (Vector3.DistanceSquared(position, storedPos) >= SmallestMove) Publish(position);
            storedPos = position;
        }
        if (godCam && mainCam) godCam.FieldOfView = mainCam.FieldOfView;
    }

    /// <summary>Removes the light rays, and makes the main camera draw all its layers again.</summary>
    protected override void OnDisabled()
    {
        if (godCam) godCam.Object.DestroyNow();
        if (camEffect) camEffect.Destroy();
        if (mainCam) mainCam.LayerMask |= takenLayers;
        if (rt) rt.Destroy();
        godCam = null;
        camEffect = null;
        mainCam = null;
        rt = null;
    }
}

/// <summary>Marks the origin of light rays in a scene without a <see cref="GodLightSource"/>.</summary>
public sealed class GodOrigin : Component
{
    protected override void OnStarted() => GodLightSource.Publish(Object.Position);
}

/// <summary>Draws a texture over its camera's picture.</summary>
public sealed class GodExtrusionCameraEffect : Component
{
    static readonly int destId = Shader.Property("_Dest"), viewProjectionId = Shader.Property("_GodViewProjection");

    [Authored] public RenderTexture godRT = null!;
    [Authored] public Material material = null!;

    Camera? camera;

    protected override void OnEnabled()
    {
        camera = Object.Get<Camera>();
        if (camera) camera.AfterDrawing += Draw;
    }

    protected override void OnDisabled()
    {
        if (camera) camera.AfterDrawing -= Draw;
    }

    void Draw(Camera seen)
    {
        // The screen can't be read while it is drawn to, so the material blends the rays into it.
        material.Properties.Set(destId, seen.Target);
        material.Properties.Set(viewProjectionId, seen.ViewProjection);
        Drawing.Blit(godRT, null, material);
    }
}
