using System.Collections;
using Vantor.UI;

namespace Kestrine.Screens.PrizeStage;

/// <summary>A dark stage in a scene of its own, where a box falls to the ground and bursts open.</summary>
public sealed class BoxStage : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly Scaling? scaling = null;

    [Authored] PrizeShowControls pace = null!;
    [Authored] RawImage picture = null!;
    [Authored] Template sceneTemplate = null!;
    [Authored] GroupChainStep dropInChain = null!;
    [Authored] FlowMotion leave = null!;
    /// <summary>Marks the position of the open box on the screen.</summary>
    [Authored] UIRect cardBoxTarget = null!;

    Image3DRender scene = null!;
    GachaBoxOpeningSequence? gachaBoxElement;
    string? previousScalingLevel;

    /// <summary>The pose from which the box's contents begin to fly.</summary>
    public ThrownPose InBox => new(cardBoxTarget.Object.Position, 0.2f, 0);

    [Inject]
    void Build()
    {
        // The scene is created together with the menus, so that a box opens without a delay.
        scene = vantorFactory.InstantiateFromPrefab<Image3DRender>(sceneTemplate.Original)!;
        scene.SetTargetRawImage(picture);
        scene.Object.Active = false;
        foreach (var model in gameConfig.GachaBoxVisualAssets) vantorFactory.LoadAsync<Template>(model.prefab, PrepareShaders);
    }

    static void PrepareShaders(Template? model)
    {
        if (!model) return;
        foreach (var renderer in model.Original.GetAllInChildren<Renderer>(true))
            if (renderer.SharedMaterial is { Shader: { } shader }) shader.Prepare();
    }

    /// <summary>Raises the rendering quality until the stage is closed, even on devices that otherwise use a lower one.</summary>
    public void Open()
    {
        if (gameConfig.TextureRenderingSystemSettings.HighQualityScalingLevel is not { } best || scaling == null) return;
        previousScalingLevel ??= scaling.ScalingLevelId;
        scaling.SetScalingLevel(best.id);
    }

    /// <summary>Loads a new box, which isn't visible yet. If the box has no look of its own, it gets the standard look.</summary>
    public IEnumerator SetupBoxVisuals(BoxOpeningVisual? visual, CardSelectionTO? cardSelection)
    {
        visual ??= gameConfig.GachaBoxSettings.StandardGachaBox?.boxOpeningVisualRef?.OpeningVisual;
        if (visual?.asset?.prefab is not { } model)
        {
            Logger.WarnCh("UI", "Trying to open a record box but the visual asset is null.");
            yield break;
        }

        scene.Object.Active = true;
        var isLoaded = false;
        vantorFactory.InstantiateFromVantorAsset<GachaBoxOpeningSequence>(
            model, loaded =>
            {
                gachaBoxElement = loaded;
                isLoaded = true;
            }, scene.ContentTransform);
        while (!isLoaded) yield return null;
        if (!gachaBoxElement) yield break;

        gachaBoxElement.Setup(visual, cardSelection);
        // Drawing a box for the first time takes long. So the box is drawn for one frame now, while the picture of the stage is still
        // hidden.
        yield return null;
    }

    /// <summary>
    /// Drops the box onto the stage. The routine ends when the lid flies open, while the animation continues behind the box's contents.
    /// </summary>
    public IEnumerator DropIn()
    {
        if (!gachaBoxElement) yield break;
        var isOpen = false;
        gachaBoxElement.AddDropDownAnimation(dropInChain, () => isOpen = true);
        dropInChain.Create();
        // The player may have sped up the previous box, so the speed is reset.
        dropInChain.SetStep(BaseChainStep.PlaySteps.Preparing);
        dropInChain.Prepare();
        picture.Object.Active = true;
        var drop = StartRoutine(dropInChain.Play(null, pace.Speed));
        while (!isOpen && drop is { IsDone: false })
        {
            yield return null;
            if (pace.Speed > 1) dropInChain.Skip(new(BaseChainStep.SkipType.FastForward, pace.Speed));
        }
    }

    /// <summary>Makes the box pulse when a card comes out.</summary>
    public void PulseBox(int option, int options)
    {
        if (!gachaBoxElement) return;
        if (option > 0) gachaBoxElement.PulseCardB();
        else if (options > 1) gachaBoxElement.PulseCardA();
        else gachaBoxElement.PulseCenterCard();
    }

    public void Leave()
    {
        if (gachaBoxElement) gachaBoxElement.Leave(pace.Speed);
        leave.PlayFromStart(pace.Speed);
    }

    public void ClearGachaBoxVisuals()
    {
        leave.RestoreToOriginalState();
        dropInChain.Steps.Clear();
        if (gachaBoxElement) gachaBoxElement.Object.Destroy();
        gachaBoxElement = null;
        picture.Object.Active = false;
        scene.Object.Active = false;
    }

    /// <summary>Closes the stage, and releases its texture, which is as large as the screen.</summary>
    public void Close()
    {
        scene.CleanRender();
        RestoreScalingLevel();
    }

    void RestoreScalingLevel()
    {
        if (previousScalingLevel != null) scaling!.SetScalingLevel(previousScalingLevel);
        previousScalingLevel = null;
    }

    protected override void OnDestroyed()
    {
        RestoreScalingLevel();
        if (scene) scene.Object.Destroy();
    }
}
