namespace Kestrine.Rules.Boxes;

/// <summary>The boxes that the player got lately. They determine when each kind of box is due again.</summary>
public sealed class UserGachaBoxes(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;

    public GachaBoxesTO Data { get; } = profileTO.recordBoxOpening ??= new(profileTO.Root);

    public GachaBoxTO? GetNextGachaBox() => Data.nextGachaBox;

    /// <summary>
    /// Counts the boxes that came after the last <paramref name="startBox"/>. If <paramref name="countableBoxes"/> isn't empty, only those
    /// are counted.
    /// </summary>
    public static int CalculateGachaBoxesSinceLast(
        IReadOnlyList<GachaBoxTemplate> openedGachaBoxes, GachaBoxTemplate startBox,
        IReadOnlyCollection<GachaBoxTemplate>? countableBoxes) =>
        openedGachaBoxes.Reverse().TakeWhile(box => box?.id != startBox.id)
            .Count(box => box != null && (countableBoxes is not { Count: > 0 } || countableBoxes.Contains(box)));

    public void AddOpenedGachaBox(GachaBoxTO gachaBox)
    {
        if (gachaBox.box == null) return;
        // Assigned rather than changed in place: only an assigned list is stored.
        Data.previouslyOpenedGachaBoxes =
            [.. Data.previouslyOpenedGachaBoxes.Append(gachaBox.box).TakeLast(gameConfig.GachaBoxSettings.OpenedGachaBoxHistorySize)];
    }
}
