/*
 * Dresses the model of a box by overriding material values on each renderer, so the shared
 * materials stay as they are. SetupCoroutine loads the textures one after another, collects them
 * in LoadedAssets and passes them to ApplyVisualPreLoaded, which can also be called directly with
 * textures that are already loaded. The decal can take three routes: a plain renderer, a loader of
 * its own or a streamed image. The cards come last, and their pictures are loaded in the
 * background, so they can appear after the coroutine has ended.
 */
using System.Collections;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Renderers;
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// Applies the look of a box to its 3D model: the colours and the decal of its kind, and the pictures of its cards, if it has any.
/// </summary>
public sealed class GachaBox3DVisual : UIElement
{
    /// <summary>The textures that are needed for a look.</summary>
    public record struct LoadedAssets(Texture? Decal, StreamableImage? DecalStreamableImage, Texture? DiffuseMap, Texture? SupportMap);

    /// <summary>
    /// These names have to match the properties of the model's shaders, or the values set under
    /// them have no effect.
    /// </summary>
    static readonly int
        diffuseMap = Shader.Property("_MainTex"), supportMap = Shader.Property("_SupportTex"),
        smoothness = Shader.Property("_Glossiness"), metalness = Shader.Property("_Metallic"),
        scatteredColour = Shader.Property("_SSSColor"), scattering = Shader.Property("_SSSAmount"),
        tint1 = Shader.Property("_Color"), tint2 = Shader.Property("_Color2"),
        decal = Shader.Property("_albedo"), decalTint = Shader.Property("_tintcolour");

    /// <summary>
    /// Both groups get the look's textures, surface values and second tint, but only the base
    /// renderers get the first tint.
    /// </summary>
    [Authored] Renderer[] baseRenderers = [], shineRenderers = [];
    [Authored] Renderer? iconRenderer = null;
    [Authored] StreamableImageRendererLoader? streamableIconRendererLoader = null;
    /// <summary>Loads the decal separately. If null, the decal is loaded together with the other textures.</summary>
    [Authored] TextureRendererLoader? decalTextureRendererLoader = null;
    /// <summary>
    /// Each group takes the tint of the same number from the rarity of the card selection, not from
    /// the box's look.
    /// </summary>
    [Authored] TintableRenderer[] rarityTint1Renderers = [], rarityTint2Renderers = [];
    [Authored] TintableRenderer[] rarityTint3Renderers = [], rarityTint4Renderers = [];
    [Authored] TextureRenderer[] cardATextureRenderers = [], cardBTextureRenderers = [];
    /// <summary>Shows the model in one of the states "SingleCards", "DoubleCards" and "GoldVinyl".</summary>
    [Authored] FlowMultiToggle? states = null;

    /// <summary>
    /// Has to run as a coroutine, since it waits for each texture. A texture that the look doesn't
    /// name is skipped and stays null.
    /// </summary>
    public IEnumerator SetupCoroutine(VantorFactory vantorFactory, BoxOpeningVisual visualSetup, CardSelectionTO? cardSelectionTO)
    {
        // The loading callbacks below write into this very variable, so it is complete by the time
        // it is passed on.
        LoadedAssets assets = new() { DecalStreamableImage = visualSetup.GetDecalStreamableImage() };
        // With a separate loader, the decal isn't loaded here. Its field then stays null, which
        // also hides the iconRenderer, if there is one.
        if (!decalTextureRendererLoader && visualSetup.GetDecalVantorAsset() is { } sign)
            yield return vantorFactory.LoadAsyncCoroutine<Texture>(sign, texture => assets.Decal = texture);
        if (visualSetup.asset?.baseTexture is { } diffuse)
            yield return vantorFactory.LoadAsyncCoroutine<Texture>(diffuse, texture => assets.DiffuseMap = texture);
        if (visualSetup.asset?.supportTexture is { } support)
            yield return vantorFactory.LoadAsyncCoroutine<Texture>(support, texture => assets.SupportMap = texture);
        // The model may have been destroyed while the textures were loading.
        if (!this) yield break;
        ApplyVisualPreLoaded(visualSetup, assets);
        if (cardSelectionTO != null) ShowCards(vantorFactory, cardSelectionTO);
    }

    static void LoadDecal(TextureRendererLoader loader, BoxOpeningVisual look)
    {
        var sign = look.GetDecalVantorAsset();
        foreach (var renderer in loader.Renderer.Texturables)
        {
            // Without a decal, the renderer is hidden, so that it doesn't show the template's
            // picture or an earlier one.
            renderer.Enabled = sign != null;
            (renderer.Overrides ??= new()).Set(decalTint, ToVector(look.DecalTint));
        }
        loader.LoadTexture(sign, textureShaderId: decal, priority: AssetLoadingPriority.GACHA_BOX_DECAL_SHOWING_PRIORITY);
    }

    /// <summary>
    /// Can be called again with another look, since Dress removes the values of the previous one.
    /// </summary>
    public void ApplyVisualPreLoaded(BoxOpeningVisual visualConfig, LoadedAssets loadedAssets)
    {
        foreach (var renderer in shineRenderers) Dress(renderer, visualConfig, loadedAssets);
        // The first tint is set on the block that Dress returns, because Dress clears the block
        // and would remove a tint set earlier.
        foreach (var renderer in baseRenderers) Dress(renderer, visualConfig, loadedAssets).Set(tint1, ToVector(visualConfig.Tint1));

        if (iconRenderer)
        {
            // Hidden if the decal is missing, failed to load or is left to the separate loader.
            iconRenderer.Enabled = loadedAssets.Decal;
            var values = iconRenderer.Overrides ??= new();
            values.Set(decal, loadedAssets.Decal);
            values.Set(decalTint, ToVector(visualConfig.DecalTint));
        }
        if (decalTextureRendererLoader) LoadDecal(decalTextureRendererLoader, visualConfig);

        // Only the streamed decal follows. A step that all models need has to go above this line,
        // or it is skipped for models without this loader.
        if (!streamableIconRendererLoader) return;
        if (streamableIconRendererLoader.Renderer is { } streamed && streamed)
        {
            streamed.Enabled = loadedAssets.DecalStreamableImage != null;
            (streamed.Overrides ??= new()).Set(decalTint, ToVector(visualConfig.DecalTint));
        }
        streamableIconRendererLoader.Load(loadedAssets.DecalStreamableImage);
    }

    /// <summary>Applies a look to a renderer. For each setting that is negative in the look, the material's own value stays.</summary>
    static PropertyBlock Dress(Renderer renderer, BoxOpeningVisual look, in LoadedAssets assets)
    {
        var values = renderer.Overrides ??= new();
        // Without this, a value of the previous look could remain. If that look had a smoothness
        // of 0.5 and the new one has -1, nothing is set below, and 0.5 would stay instead of the
        // material's value.
        values.Clear();
        if (assets.DiffuseMap) values.Set(diffuseMap, assets.DiffuseMap);
        if (assets.SupportMap) values.Set(supportMap, assets.SupportMap);
        // Zero counts as a setting and is applied. Only negative values leave the material alone.
        if (look.Smoothness >= 0) values.Set(smoothness, look.Smoothness);
        if (look.Metalness >= 0) values.Set(metalness, look.Metalness);
        // The level decides about both values: if it is negative, the scattering tint is ignored
        // too.
        if (look.SSSLevel >= 0)
        {
            values.Set(scatteredColour, ToVector(look.SSSTint));
            values.Set(scattering, look.SSSLevel);
        }
        // Unlike the values above, the second tint can't be left out of a look, so it is set in
        // every case.
        values.Set(tint2, ToVector(look.Tint2));
        return values;
    }

    void ShowCards(VantorFactory vantorFactory, CardSelectionTO selection)
    {
        var options = selection.cardOptions;
        if (states)
        {
            // One option selects "SingleCards" and two select "DoubleCards". With none, or with
            // three or more, all three states are off.
            states["SingleCards"] = options.Count == 1;
            states["DoubleCards"] = options.Count == 2;
            states["GoldVinyl"] = false;
        }

        // Without a rarity, the box keeps its template's tints and card pictures.
        if (selection.cardPicker?.rarity is not { } rarity) return;
        Tint(rarityTint1Renderers, rarity.boxTint1);
        Tint(rarityTint2Renderers, rarity.boxTint2);
        Tint(rarityTint3Renderers, rarity.boxTint3);
        Tint(rarityTint4Renderers, rarity.boxTint4);

        // The first option goes to the A renderers and the second to the B renderers. Further
        // options aren't shown, and the counts are checked so that a shorter list causes no
        // exception.
        if (options.Count > 0) ShowCard(vantorFactory, options[0].card, cardATextureRenderers);
        if (options.Count > 1) ShowCard(vantorFactory, options[1].card, cardBTextureRenderers);
    }

    static void Tint(TintableRenderer[] renderers, string colour)
    {
        // A rarity stores its tints as hexadecimal text, while a look stores them as integers,
        // which ToVector converts.
        foreach (var renderer in renderers) renderer.SetTint(GradientStringExtensions.GetColorFromHexString(colour));
    }

    static void ShowCard(VantorFactory vantorFactory, CardTemplate? card, TextureRenderer[] renderers)
    {
        // Nothing is loaded if the card has no picture or the model has no place for it.
        if (card?.texture is { } picture && renderers.Length > 0)
            vantorFactory.LoadAsync<Texture>(picture, texture =>
            {
                // The picture may arrive after a renderer has been destroyed, so each one is
                // checked at that time.
                foreach (var renderer in renderers) if (renderer) renderer.SetTexture(texture);
            });
    }

    static Vector4 ToVector(int colour) => (Vector4)ColourUtils.ToColour(colour);
}
