namespace Kestrine.Workshop.Controls;

/// <summary>A drop-down list: shows the selected option, and all options below it while it is open.</summary>
public sealed class ToolDropDown : Component
{
    [Authored] UIButtonText face = null!;
    [Authored] ToolList list = null!;

    IReadOnlyList<string> options = [];

    public event Action<int>? Chosen;

    public int Count => options.Count;

    /// <summary>The selected option's index, or -1 if there are no options.</summary>
    public int Selected { get; private set; } = -1;

    public bool Interactable
    {
        get => face.Interactable;
        set
        {
            face.Interactable = value;
            if (!value) Open(false);
        }
    }

    protected override void OnCreated() => face.AddListener(() => Open(!list.Object.Active));

    public void Setup(IReadOnlyList<string> options)
    {
        this.options = options;
        face.Interactable = options.Count > 0;
        Open(false);
        Show(options.Count == 0 ? -1 : 0);
    }

    /// <summary>Selects an option and raises <see cref="Chosen"/>, like a click on it.</summary>
    public void Choose(int index)
    {
        Open(false);
        Show(index);
        Chosen?.Invoke(index);
    }

    /// <summary>Selects the first option that contains the text, if there is one.</summary>
    public void Search(string text)
    {
        if (text == "") return;
        for (var i = 0; i < options.Count; i++)
            if (options[i].Contains(text, StringComparison.CurrentCultureIgnoreCase))
            {
                Choose(i);
                return;
            }
    }

    void Show(int index)
    {
        Selected = index;
        face.SetText(index < 0 ? "Nothing" : options[index]);
    }

    void Open(bool isOpen)
    {
        list.Clear();
        list.Object.Active = isOpen;
        for (var i = 0; isOpen && i < options.Count; i++)
        {
            var index = i;
            list.Button(options[i], () => Choose(index));
        }
    }
}
