/*
 * Keeps a list of key combinations with their actions and checks it in OnUpdate. The static
 * methods reach the console's plugin through WithInstance, and Bind creates or overwrites one
 * binding for the combination and one for each alias. OnUpdate compares the keys' state with each
 * binding's WasPressed to tell press, hold and release apart. The list's order decides which
 * combination wins, so new bindings must be added through FindOrCreateBinding. The same list is
 * drawn in the console as a map of the bindings.
 */
namespace Quillon.UI.Console.Plugins;

/// <summary>
/// Runs actions when key combinations are pressed, held or released, and can list all combinations. If several with a common key are
/// pressed in the same frame, only the longest counts.
/// </summary>
public sealed class ZephCKeyBinding : Component
{
    public enum BindType { Down, Hold, Up }

    public sealed class Binding(BindType type, Key[] keysCombo)
    {
        public BindType Type => type;
        /// <summary>
        /// An empty combination would count as pressed all the time, since All is true for no keys.
        /// </summary>
        public Key[] KeysCombo { get; } = keysCombo.Length > 0 ? keysCombo : throw new ArgumentException("Key combo can not be blank.");
        public Action? Callback { get; private set; }
        public string Desc { get; private set; } = "";
        /// <summary>Whether another binding has the same action, and this one is an alternative to it.</summary>
        public bool Alias { get; private set; }
        /// <summary>
        /// Whether the keys were held when OnUpdate last checked this binding.
        /// </summary>
        internal bool WasPressed;

        public string ComboString =>
            $"{type.ToString().ToUpperInvariant()} {string.Join('+', KeysCombo)}{(Desc == "" ? "" : " = " + Desc)}";

        public bool IsKeysPressed() => KeysCombo.All(IsPressed);
        /// <summary>Whether a key is down, or was pressed and released within this frame.</summary>
        static bool IsPressed(Key key) => Input.IsDown(key) || Input.WentDown(key);
        public void Call() => Callback?.Invoke();

        public void Set(Action callback, string desc, bool alias)
        {
            Callback = callback;
            Desc = desc;
            Alias = alias;
        }
    }

    /// <summary>The bindings, sorted by the length of their key combinations, with the longest last.</summary>
    readonly List<Binding> bindings = [];
    bool showingMapAlias, wasConsoleVisibleBeforeToggle;
    double scrollPosition;

    /// <summary>The console's plugin. Null if there is no console.</summary>
    public static ZephCKeyBinding? Instance => ZephConsole.Exists ? ZephConsole.instance!.RegisterPlugin<ZephCKeyBinding>() : null;

    /// <summary>Decides whether key bindings may be used now. If it returns false, all are ignored.</summary>
    public Func<bool>? CanTriggerHandle { get; set; }
    public bool ShowingMap { get; private set; }

    public static void BindDown(Key[] combo, Action action, string desc, params Key[][] aliases) =>
        WithInstance(keys => keys.Bind(BindType.Down, combo, action, desc, aliases));
    public static void BindUp(Key[] combo, Action action, string desc, params Key[][] aliases) =>
        WithInstance(keys => keys.Bind(BindType.Up, combo, action, desc, aliases));
    public static void BindHold(Key[] combo, Action action, string desc, params Key[][] aliases) =>
        WithInstance(keys => keys.Bind(BindType.Hold, combo, action, desc, aliases));

    public static void UnbindDown(Action action) => WithInstance(keys => keys.Unbind(BindType.Down, action));
    public static void UnbindUp(Action action) => WithInstance(keys => keys.Unbind(BindType.Up, action));
    public static void UnbindHold(Action action) => WithInstance(keys => keys.Unbind(BindType.Hold, action));
    public static void Unbind(Action action)
    {
        foreach (var type in Enum.GetValues<BindType>()) WithInstance(keys => keys.Unbind(type, action));
    }

    static void WithInstance(Action<ZephCKeyBinding> what)
    {
        // Without a console the call is dropped, not kept for later.
        if (Instance is { } there && there) what(there);
    }

    /// <summary>
    /// Aliases share the action, so they are removed too. The delegate must equal the bound one: a
    /// second lambda with the same body may not match.
    /// </summary>
    public void Unbind(BindType type, Action action) =>
        bindings.RemoveAll(binding => binding.Type == type && binding.Callback == action);

    /// <summary>
    /// The keys' order counts here, although it doesn't when they are pressed.
    /// </summary>
    public Binding? FindBinding(BindType type, Key[] combo) =>
        bindings.FindLast(binding => binding.Type == type && binding.KeysCombo.AsSpan().SequenceEqual(combo));

    public Binding FindOrCreateBinding(BindType type, Key[] combo)
    {
        if (FindBinding(type, combo) is { } there) return there;
        Binding binding = new(type, combo);
        // A new binding goes after those of the same length: with lengths 1, 2, 2, 3, one of
        // length 2 gets index 3. Among equals, the newest is thus checked first.
        var place = bindings.FindIndex(other => other.KeysCombo.Length > combo.Length);
        bindings.Insert(place < 0 ? bindings.Count : place, binding);
        return binding;
    }

    void Bind(BindType type, Key[] combo, Action action, string desc, Key[][] aliases)
    {
        FindOrCreateBinding(type, combo).Set(action, desc, alias: false);
        foreach (var alias in aliases) FindOrCreateBinding(type, alias).Set(action, desc, alias: true);
    }

    protected override void OnUpdate()
    {
        // A missing handler allows the bindings. While they are ignored, WasPressed keeps its
        // value.
        if (CanTriggerHandle?.Invoke() == false || Input.TextInputActive) return;

        // Runs from the longest to the shortest. An action can remove bindings, so the index is
        // also checked against the current count.
        for (var i = bindings.Count - 1; i >= 0 && i < bindings.Count; i--)
        {
            var binding = bindings[i];
            var isHeld = binding.IsKeysPressed();
            if (binding.WasPressed)
            {
                binding.WasPressed = isHeld;
                // Hold runs in the updates after the one that noticed the press, Up once at the
                // release. A Down binding matches neither.
                if (binding.Type == (isHeld ? BindType.Hold : BindType.Up)) binding.Call();
                continue;
            }

            if (!isHeld) continue;
            binding.WasPressed = true;
            if (binding.Type != BindType.Down || IsPartOfHeldOne(binding)) continue;
            binding.Call();
            // The shorter bindings wait for the next update. If A+B has run, B is then marked as
            // pressed, but IsPartOfHeldOne keeps it from running.
            return;
        }
    }

    /// <summary>
    /// One common key is enough, and the other combination needn't be longer.
    /// </summary>
    bool IsPartOfHeldOne(Binding binding)
    {
        foreach (var other in bindings)
        {
            if (other == binding || other is not { Type: BindType.Down, WasPressed: true }) continue;
            if (other.KeysCombo.Intersect(binding.KeysCombo).Any()) return true;
        }
        return false;
    }

    // The list of bindings

    public void ToggleShowBindings()
    {
        var console = Get<ZephConsole>()!;
        // If the console was hidden while the map was on, the map is shown again instead.
        if (ShowingMap && console.Visible)
        {
            HideBindings();
            console.Visible = wasConsoleVisibleBeforeToggle;
            return;
        }
        wasConsoleVisibleBeforeToggle = console.Visible;
        ShowBindings(alias: false);
    }

    public void ShowBindings(bool alias)
    {
        ShowingMap = true;
        showingMapAlias = alias;
        var console = Get<ZephConsole>()!;
        console.Visible = true;
        console.Focus(DrawBindings);
    }

    public void HideBindings()
    {
        // Without this check, another view could lose the console's focus.
        if (!ShowingMap) return;
        ShowingMap = false;
        Get<ZephConsole>()!.Defocus();
    }

    void DrawBindings(ImmediateGui gui)
    {
        if (gui.Button("CLOSE KEY BINDINGS MAP", Color.White)) HideBindings();
        gui.BeginScroll(ref scrollPosition);
        foreach (var binding in bindings)
            if (showingMapAlias || !binding.Alias) gui.Label(binding.ComboString, Color.White);
        gui.EndScroll();
    }
}
