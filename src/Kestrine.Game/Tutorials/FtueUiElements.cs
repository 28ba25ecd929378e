namespace Kestrine.Game.Tutorials;

/// <summary>
/// Decides which parts of screens are visible to the player. Some stay hidden until the player has learnt enough in the tutorials.
/// </summary>
public sealed class FtueUiElements
{
    readonly Requirements requirements;
    readonly UserFtueFlags userFtueFlags;
    readonly Dictionary<string, FtueUiElementTemplate> templatesByElementId = [];
    readonly List<FtueUiElement> activeElements = [];

    public FtueUiElements(
        GameConfig gameConfig, Requirements requirements, UserFtueFlags userFtueFlags, Signal<FtueStateInvalidatedEvent> stateInvalidated)
    {
        this.requirements = requirements;
        this.userFtueFlags = userFtueFlags;
        foreach (var template in gameConfig.FtueUiElements.Where(template => gameConfig.FtueConfig.MatchesAbGroup(template.abGroups)))
            foreach (var id in template.uiElements)
            {
                if (DeviceProfile.IsDebugBuild() && templatesByElementId.TryGetValue(id, out var earlier))
                    Logger.Error(ErrorCodes.FtueUiElementIdConflict,
                        $"Ftue UI element id {id} is already declared in {earlier.idLabel} but we are trying to declare again in {template.idLabel}");
                templatesByElementId[id] = template;
            }
        stateInvalidated.Add(_ => RefreshAllElements());
    }

    public bool Enabled { get; set; } = !AppProfile.ShowsDebugSongList;

    public void RegisterElement(FtueUiElement element) => activeElements.Add(element);
    public void UnregisterElement(FtueUiElement element) => activeElements.Remove(element);

    /// <summary>
    /// Returns the configuration of a UI element. Null if the player has skipped the tutorial: then elements have their default visibility.
    /// </summary>
    public FtueUiElementTemplate? FindAssociatedElementTemplate(string? elementId) =>
        string.IsNullOrEmpty(elementId) || !Enabled || userFtueFlags.IsSkipTutorialFlagSet()
            ? null : templatesByElementId.GetValueOrDefault(elementId);

    public bool CanShowElementId(string? elementId, bool defaultValue) =>
        FindAssociatedElementTemplate(elementId) is { } template ? requirements.IsRequirementsMet(template.showRequirement) : defaultValue;

    public void RefreshAllElements()
    {
        activeElements.RemoveAll(static element => !element);
        // Refreshed in reverse order: if several elements lock the same button, the first element decides.
        foreach (var element in Enumerable.Reverse(activeElements)) element.Refresh();
    }

    public FtueUiElement? FindLastActiveElementById(string id) =>
        activeElements.FindLast(element => element && element.FtueTaggableId == id);
}

/// <summary>A part of a screen that may stay hidden from new players.</summary>
public sealed class FtueUiElement : Component, IFtueTaggableUi
{
    [Inject(Optional = true)] readonly FtueUiElements? ftueUiElements = null;
    [Inject(Optional = true)] readonly FtueTaggedUis? ftueTaggables = null;

    [Authored] string elementTag = "";
    [Authored] UIButton? button = null;
    [Authored] UIButton[] buttonsToMakeNonInteractable = [];
    /// <summary>Hides the element in the way that its template defines. If null, the whole object is hidden.</summary>
    [Authored] FtueUiElementState? state = null;
    [Authored] SceneObject? bubbleHighlightElement = null;
    [Authored] bool hiddenByDefault = false;

    public string FtueTaggableId => elementTag;
    public SceneObject FtueTaggableGameObject => bubbleHighlightElement ? bubbleHighlightElement : Object;

    protected override void OnStarted()
    {
        if (ftueUiElements == null) return;
        ftueUiElements.RegisterElement(this);
        ftueTaggables?.Register(this);
        if (button && button.FtueTaggableId == "") button.SetFtueTriggerId(elementTag);
        Refresh();
    }

    protected override void OnDestroyed()
    {
        ftueUiElements?.UnregisterElement(this);
        ftueTaggables?.Unregister(this);
    }

    /// <summary>Shows or hides the element as the configuration says.</summary>
    public void Refresh()
    {
        if (ftueUiElements != null) SetVisible(ftueUiElements.CanShowElementId(elementTag, !hiddenByDefault));
    }

    public void SetVisible(bool visible)
    {
        if (state)
        {
            state[(int)FtueUiElementVisibility.Visible] = visible;
            state[(int)FtueUiElementVisibility.Hidden] = !visible;
        }
        else Object.Active = visible;
        foreach (var locked in buttonsToMakeNonInteractable)
            if (locked) locked.Locked = !visible;
    }

    /// <summary>Changes the element's id, for rows that are reused.</summary>
    public void SetElementId(string id)
    {
        if (button && button.FtueTaggableId == elementTag) button.SetFtueTriggerId(id);
        elementTag = id;
    }
}

public enum FtueUiElementVisibility { Visible, Hidden }

public sealed class FtueUiElementState : TypedFlowMultiToggle<FtueUiElementVisibility>;
