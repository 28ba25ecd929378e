namespace Quillon.UI.Console.Window;

/// <summary>Shows the log's entries that pass the filters, with the newest at the end.</summary>
public sealed class ZephConsoleUILog : Component, iPooledListProvider, ILogResponder
{
    [Authored] PooledList logUI = null!;
    [Authored] ZephConsoleUILogItem logItemPrefab = null!;
    [Authored] ZephConsoleUILogScrollingOptions scrollingOptions = null!;
    [Authored] UIRect logTransform = null!;

    /// <summary>Indices of the shown entries in the log's ring buffer.</summary>
    readonly List<int> logs = [];
    readonly Stack<ZephConsoleUILogItem> itemPool = new();
    ZephConsoleLogger? logger;
    LogLevel consoleLevel = LogLevel.Debug;
    string searchTerm = "";
    HashSet<string> visibleChannels = [];
    bool isActive;

    public event Action<LogEntryReference>? OnConsoleLogSelected;

    public bool AutoScrolling
    {
        get;
        set
        {
            field = value;
            scrollingOptions.Object.Active = !value;
            logTransform.OffsetMin = logTransform.OffsetMin with { Y = value ? 0 : scrollingOptions.Rect.Height };
        }
    }

    protected override void OnCreated()
    {
        AutoScrolling = true;
        logUI.onAutoScrollCancelled += () => AutoScrolling = false;
        logUI.Initialise(this, AutoScrolling);
        scrollingOptions.onScrollToTopButtonPressed += logUI.ScrollToTop;
        scrollingOptions.onAutoScrollButtonPressed += () =>
        {
            AutoScrolling = true;
            logUI.EnableAutoScrolling();
        };
    }

    protected override void OnEnabled()
    {
        logger = ZephConsoleLogger.Instance;
        logger?.SetLogResponder(this);
    }

    protected override void OnDestroyed() => ZephConsoleLogger.Instance?.SetLogResponder(null);

    protected override void OnUpdate()
    {
        logger?.FlushQueuedThreadLogs();
        RemoveLost();
    }

    public void SetActive(bool shouldEnable)
    {
        if (shouldEnable == isActive) return;
        isActive = shouldEnable;
        if (isActive) PopulateList();
    }

    // The filters

    public void RefreshLog(LogLevel consoleLevel, string searchTerm, string[]? visibleChannels)
    {
        if (this.consoleLevel == consoleLevel && this.visibleChannels.SetEquals(visibleChannels ?? [])
            && this.searchTerm.Equals(searchTerm, StringComparison.OrdinalIgnoreCase)) return;
        this.consoleLevel = consoleLevel;
        this.searchTerm = searchTerm;
        this.visibleChannels = [.. visibleChannels ?? []];
        if (isActive) PopulateList();
    }

    bool IsShown(LogEntry entry) => ZephConsole.Shows(entry, consoleLevel, visibleChannels, searchTerm);

    void PopulateList()
    {
        logs.Clear();
        Logger.Ring.Find(IsShown, logs);
        logUI.ClearAndRebuild();
    }

    /// <summary>Removes the oldest entries, which newer ones have overwritten in the ring buffer.</summary>
    void RemoveLost()
    {
        var earliest = Logger.Ring.GetEarliestIndex();
        var lost = 0;
        while (lost < logs.Count && logs[lost] < earliest) lost++;
        if (lost == 0) return;
        logs.RemoveRange(0, lost);
        logUI.FirstItemsRemoved(lost);
    }

    // Changes to the log

    public void HandleLogAdded(int index, LogEntry entry)
    {
        if (!isActive || !IsShown(entry)) return;
        var place = logs.BinarySearch(index);
        // If another thread logged the entry while the list was built, it is already in the list.
        if (place >= 0) return;
        logs.Insert(~place, index);
        if (~place == logs.Count - 1) logUI.ItemAddedToEnd();
        // An entry of another thread may arrive after newer ones, and must be inserted before them.
        else logUI.ClearAndRebuild();
    }

    public void HandleLogRepeated()
    {
        if (isActive && logUI.GetLastVisibleItem() is ZephConsoleUILogItem last) last.LogRepeatsChanged();
    }

    /// <summary>Does nothing: removed entries are dropped once per frame.</summary>
    public void HandleLogRemoved(int index) { }

    public void HandleLogsCleared()
    {
        if (isActive) PopulateList();
    }

    // Rows

    public int GetNumListItems() => logs.Count;

    public iPooledListItem GetListItem(int index)
    {
        var item = itemPool.TryPop(out var idle) ? idle : CreateItem();
        item.Object.Active = true;
        item.Setup(new(logs[index]));
        return item;
    }

    ZephConsoleUILogItem CreateItem()
    {
        var item = logItemPrefab.Object.Instantiate(logUI.Content!.Object).Get<ZephConsoleUILogItem>()!;
        item.OnItemClicked += clicked => OnConsoleLogSelected?.Invoke(clicked.Log);
        item.OnItemRecycled += recycled =>
        {
            recycled.Object.Active = false;
            itemPool.Push(recycled);
        };
        return item;
    }
}

public sealed class ZephConsoleUILogItem : Component, iPooledListItem
{
    [Authored] TextLabel textField = null!;
    [Authored] Button? clickButton;
    /// <summary>The text's margins: left, bottom, right and top.</summary>
    [Authored] Vector4 margins;

    LogEntry entry;

    public event Action<ZephConsoleUILogItem>? OnItemRecycled, OnItemClicked;

    public LogEntryReference Log { get; private set; }

    protected override void OnCreated()
    {
        if (clickButton) clickButton.Clicked += () => OnItemClicked?.Invoke(this);
    }

    public void Setup(LogEntryReference consoleLog)
    {
        Log = consoleLog;
        // If the entry has been overwritten since the list was built, its row is removed within this frame.
        if (!Logger.Ring.TryRead(consoleLog.LogIndex, ref entry)) entry.message?.Clear();
        textField.Text = entry.GetMessageToShowInLog(includeRepeats: true);
        textField.Color = entry.GetColorForLevel();
        var width = Object.Parent!.Rect!.Width;
        Rect.SizeDelta = new(0, textField.PreferredTextSize(width - margins.X - margins.Z).Y + margins.Y + margins.W);
    }

    /// <summary>Updates the number of repetitions. The row's height doesn't change.</summary>
    public void LogRepeatsChanged()
    {
        if (Logger.Ring.TryRead(Log.LogIndex, ref entry)) textField.Text = entry.GetMessageToShowInLog(includeRepeats: true);
    }

    public UIRect GetRectTransform() => Rect;
    public void DiscardObject() => OnItemRecycled?.Invoke(this);
}

/// <summary>Buttons that scroll the log to its start or end. They are shown while the log doesn't follow its newest entries.</summary>
public sealed class ZephConsoleUILogScrollingOptions : Component
{
    [Authored] Button? scrollToTopButton, autoScrollButton;

    public event Action? onAutoScrollButtonPressed, onScrollToTopButtonPressed;

    protected override void OnCreated()
    {
        if (scrollToTopButton) scrollToTopButton.Clicked += () => onScrollToTopButtonPressed?.Invoke();
        if (autoScrollButton) autoScrollButton.Clicked += () => onAutoScrollButtonPressed?.Invoke();
    }
}
