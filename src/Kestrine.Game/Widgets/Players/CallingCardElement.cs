using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Players;

public sealed class CallingCardElementState : TypedFlowMultiToggle<ShownAssetState>;

/// <summary>Shows any player's banner, with the banner's own template or the one that most banners share.</summary>
public sealed class CallingCardElement : UIElement
{
    [Inject] readonly VantorFactory factory = null!;
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] UIRect visualsParent = null!;
    [Authored] CallingCardElementState? states = null;
    /// <summary>A placeholder for the banner while the template is edited. Destroyed in the game.</summary>
    [Authored] SceneObject? defaultVisuals = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;
    /// <summary>Graphics around the banner that take on its gradient, if it has one.</summary>
    [Authored] FlowImage[] tintableGraphics = [];

    ShownAsset<Template>? shown;
    CallingCardVisualsElement? visuals;
    CallingCardTemplate? callingCardTemplate;
    CallingCardTO? callingCard;

    public UIRect VisualsParent => visualsParent;
    public VantorAsset? PrefabAsset => callingCardTemplate.GetVisualPrefab();

    protected override void OnCreated()
    {
        if (defaultVisuals) defaultVisuals.Destroy();
    }

    public void Setup(CallingCardTO? callingCard) => Setup(callingCard?.template, callingCard);

    public void Setup(CallingCardTemplate? template, CallingCardTO? callingCard = null)
    {
        // If the same banner is set again without its owner's progress, the known progress is kept.
        if (template == callingCardTemplate) callingCard ??= this.callingCard;
        // A new banner with the same template reuses the visible instance, unless the last banner's colours would be left on it.
        else if (GetTags(callingCardTemplate).Except(GetTags(template)).Any()) shown?.Release();
        callingCardTemplate = template;
        this.callingCard = callingCard;
        if (template?.visualModifiers?.OfType<CmsGradientModifier>().LastOrDefault()?.gradient is { } gradient)
            foreach (var graphic in tintableGraphics)
                if (graphic && graphic.TryGet(out GradientCore? core)) core.Gradient = gradient.ToGradient();
        (shown ??= new(Object, assetLoader, states, Show, downloadProgressElement, AssetLoadingPriority.CALLING_CARD_PRIORITY))
            .Load(PrefabAsset, ShowCard);
    }

    static IEnumerable<(string, Type)> GetTags(CallingCardTemplate? template) =>
        template?.visualModifiers?.Select(static modifier => (modifier.tag, modifier.GetType())) ?? [];

    void Show(Template? template)
    {
        if (visuals) visuals.Object.Destroy();
        visuals = template ? factory.InstantiateFromPrefab<CallingCardVisualsElement>(template.Original, visualsParent.Object) : null;
    }

    void ShowCard()
    {
        if (!visuals) shown!.Reject();
        else if (callingCardTemplate != null) visuals.Setup(callingCardTemplate, callingCard);
    }

    public void CleanupLoadedAsset()
    {
        shown?.Release();
        callingCardTemplate = null;
        callingCard = null;
    }
}

public static class CallingCardExtensions
{
    public static VantorAsset? GetVisualPrefab(this CallingCardTemplate? card)
    {
        if (card == null) return null;
        var settings = Config.GameConfig.CallingCardSettings;
        return card.visualsPrefab
            ?? (card.showsSeasonLevel ? settings.sharedEliteCallingCardPrefab : settings.sharedNormalCallingCardPrefab);
    }
}
