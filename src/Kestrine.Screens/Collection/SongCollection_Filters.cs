namespace Kestrine.Screens.Collection;

static class SongCollectionFilterExtensions
{
    public static Translation? GetName(this SongCollectionFilter filter, GameConfig gameConfig) =>
        filter.songTag?.GetGenreTemplate(gameConfig)?.displayStringLoc ?? filter.NameLoc;
}

/// <summary>A button that switches a filter on or off. It is lit while the filter is on.</summary>
public sealed class SongCollection_FilterElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;

    [Authored] Graphic colorTagImage = null!;
    [Authored] TamberText label = null!;
    [Authored] UIButton button = null!;
    [Authored] FlowMultiToggle state = null!;
    [Authored] string ActiveStateParam = "Active";

    SongCollectionFilter? filter;

    [Inject]
    void Listen(Signal<SongCollectionFilterChangedSignal> filterChanged)
    {
        button.AddListener(() => filterController.ToggleFilter(filter, enableMultiFilters: false));
        filterChanged.Add(_ => ShowState(), this);
    }

    public void Setup(SongCollectionFilter filter)
    {
        this.filter = filter;
        var genre = filter.songTag?.GetGenreTemplate(gameConfig);
        label.SetLoc(filter.GetName(gameConfig));
        colorTagImage.Color = GradientStringExtensions.GetColorFromHexString(genre?.colour ?? filter.TagColor);
        state.Setup();
        ShowState();
    }

    void ShowState() => state[ActiveStateParam] = filterModel.IsFilterActive(filter);
}

/// <summary>Lists all filters. The song list behind the dialog is updated after each tap.</summary>
public sealed class SongCollection_FilterPopup : UIDialog
{
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;

    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton clearButton = null!;
    [Authored] SongCollection_FilterElement elementPrefab = null!;
    [Authored] FlowMultiToggle? state = null;
    [Authored] string MultiFilterEnabledParam = "MultiFilterEnabled", DefaultFilterActive = "DefaultFilterActive";

    readonly List<(SongCollectionFilter Filter, SongCollection_FilterElement Element)> elements = [];

    [Inject]
    void Listen(Signal<SongCollectionFilterChangedSignal> filterChanged)
    {
        filterChanged.Add(_ =>
        {
            ShowState();
            // Where only one filter can be on, there is nothing more to choose.
            if (!gameConfig!.SongCollectionSettings.EnableMultiFilters) TryClose();
        }, this);

        AddExits(closeButtons);
        clearButton.AddListener(() => filterController.ClearFilters());

        foreach (var filter in gameConfig!.SongCollectionSettings.Filters.Where(static filter => !filter.Invisible))
        {
            var element = vantorFactory.InstantiateFromPrefab(elementPrefab, elementPrefab.Object.Parent)!;
            element.Setup(filter);
            elements.Add((filter, element));
        }
        elementPrefab.Object.Active = false;
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        ShowState();
        base.Enter(onTransitionComplete);
    }

    void ShowState()
    {
        foreach (var (filter, element) in elements) element.Object.Active = filterModel.FilterRequirementsPass(filter);
        var settings = gameConfig!.SongCollectionSettings;
        var isClear = filterModel.IsFilterActive(settings.DefaultFilter);
        clearButton.Interactable = !isClear;
        if (state)
        {
            state[MultiFilterEnabledParam] = settings.EnableMultiFilters;
            state[DefaultFilterActive] = isClear;
        }
    }
}

/// <summary>A button that opens the filters, and shows how many are active.</summary>
public sealed class SongCollection_FilterButton : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;

    [Authored] UIButton button = null!;
    [Authored] Rooster? count = null;
    /// <summary>States: "HasNoFilter", "HasSingleFilter", "HasMultipleFilters".</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Shows the active filter if there is only one.</summary>
    [Authored] SongCollection_FilterElement? filterElement = null;
    /// <summary>Whether the button updates itself when the filters change. If not, its parent has to call <see cref="Refresh"/>.</summary>
    [Authored] bool selfRefreshes = true;

    [Inject]
    void Listen(Signal<SongCollectionFilterChangedSignal> filterChanged)
    {
        button.AddListener(() => screenManager.RequestDialog<SongCollection_FilterPopup>());
        if (selfRefreshes) filterChanged.Add(_ => Refresh(), this);
    }

    protected override void OnStarted()
    {
        if (selfRefreshes) Refresh();
    }

    public void Refresh()
    {
        var active = filterModel.ActiveFilters.Count(filter => filter != gameConfig.SongCollectionSettings.DefaultFilter);
        if (count) count.SetNewRooster(active > 0, active);
        if (state)
        {
            state["HasNoFilter"] = active == 0;
            state["HasSingleFilter"] = active == 1;
            state["HasMultipleFilters"] = active > 1;
        }
        if (filterElement && filterModel.OnlyFilter is { } only) filterElement.Setup(only);
    }
}

/// <summary>Switches between the regular charts and the deluxe ones.</summary>
public sealed class SongCollection_DeluxeFilterToggle : UIElement
{
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] UIButton button = null!;
    /// <summary>A tab for the regular charts. If null, a second tap on the deluxe button leads back to them.</summary>
    [Authored] UIButton? regularButton = null;
    [Authored] FlowMultiToggle state = null!;
    /// <summary>Counts the new deluxe songs while the regular ones are shown.</summary>
    [Authored] Rooster? newDeluxe = null;
    /// <summary>Objects that are visible only together with the deluxe toggle, and objects that replace them while it is hidden.</summary>
    [Authored] SceneObject[] activeIfFeatureFlagEnabled = [], activeIfFeatureFlagDisabled = [];
    /// <summary>The header that contains the deluxe toggle. Its height is reduced while the toggle is hidden.</summary>
    [Authored] LayoutElement? featureFlagSectionElement = null;
    [Authored] int featureFlagOffSectionHeight = 0;

    float initialHeaderHeight;

    [Inject]
    void Listen(Signal<SongCollection_BeatmapVariantEvent> variantChanged)
    {
        button.AddListener(() => filterController.SetVariantTypeFilter(IsOn && !regularButton ? null : BeatmapVariantType.Promode));
        regularButton.TryAddListener(filterController.ClearVariantTypeFilter);
        variantChanged.Add(_ => Refresh(), this);
        if (featureFlagSectionElement) initialHeaderHeight = featureFlagSectionElement.Preferred.Y;
        OverrideDeluxeToggleBarVisibility(true);
        state.Setup();
    }

    protected override void OnEnabled() => Refresh();

    /// <summary>Shows or hides the toggle. A game without deluxe songs never shows it.</summary>
    public void OverrideDeluxeToggleBarVisibility(bool visible)
    {
        visible &= featureFlags.DeluxeModeEnabled;
        foreach (var part in activeIfFeatureFlagEnabled) part.Active = visible;
        foreach (var part in activeIfFeatureFlagDisabled) part.Active = !visible;
        if (!featureFlagSectionElement) return;
        var height = visible ? initialHeaderHeight : featureFlagOffSectionHeight;
        featureFlagSectionElement.Preferred = featureFlagSectionElement.Preferred with { Y = height };
    }

    bool IsOn => filterModel.IsVariantTypeFilterActive(BeatmapVariantType.Promode);

    void Refresh()
    {
        state["Active"] = IsOn;
        if (!newDeluxe) return;
        var count = IsOn ? 0 : userBeatmaps.Songs.Count(owned =>
            filterModel.IsNew(owned) && owned.template.GetBeatmapType() == BeatmapVariantType.Promode);
        newDeluxe.SetNewRooster(count > 0, count);
    }
}
