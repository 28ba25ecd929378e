using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Workshop.Bots;

/// <summary>Lists all boxes that have a picture, so that a developer can choose one to film.</summary>
public sealed class MarketingGachaSelectDialog : UIDialog
{
    [Authored] MarketingGachaSelectDialogElement gachaSelectDialogElement = null!;
    [Authored] UIButton closeButton = null!;

    BeatmapTemplate? beatmapTemplate;

    /// <summary>Called with the ids of the chosen box, and of the song that was given to the dialog.</summary>
    public Action<int, int>? SelectedGacha { get; set; }

    [Inject]
    void Listen()
    {
        foreach (var box in gameConfig!.GachaBoxTemplates)
            if (box.boxVisualBakedImage != null)
                vantorFactory!.InstantiateFromPrefab(gachaSelectDialogElement, gachaSelectDialogElement.Object.Parent)!.Setup(box, Select);
        gachaSelectDialogElement.Object.Active = false;
        AddExits(closeButton);
    }

    public void SetUp(BeatmapTemplate? beatmapTemplate) => this.beatmapTemplate = beatmapTemplate;

    void Select(uint box)
    {
        SelectedGacha?.Invoke((int)box, (int)(beatmapTemplate?.id ?? 0));
        Close();
    }
}

public sealed class MarketingGachaSelectDialogElement : UIElement
{
    [Authored] TamberText title = null!;
    [Authored] UIButton button = null!;
    [Authored] DynamicContextImage gachaImage = null!;

    public void Setup(GachaBoxTemplate gachaBoxTemplate, Action<uint>? selectedCallback)
    {
        title.SetLoc(gachaBoxTemplate.nameLoc);
        gachaImage.SetImage(gachaBoxTemplate.boxVisualBakedImage);
        button.AddListener(() => selectedCallback?.Invoke(gachaBoxTemplate.id));
    }
}
