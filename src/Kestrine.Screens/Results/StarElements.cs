namespace Kestrine.Screens.Results;

/// <summary>A row with a place for each star that a song can give.</summary>
public sealed class StarElements : UIElement
{
    [Authored] FlowMultiToggle[] stars = [];

    public int Count => stars.Length;

    public void Setup(int numberStarsToShow)
    {
        for (var i = 0; i < stars.Length; i++)
        {
            stars[i].Setup();
            stars[i]["Active"] = i < numberStarsToShow;
        }
    }

    public void Fill(int index) => GetStar(index)["Active"] = true;

    /// <summary>The nearest there is.</summary>
    public FlowMultiToggle GetStar(int index) => stars[Math.Clamp(index, 0, stars.Length - 1)];
}
