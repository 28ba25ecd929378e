namespace Kestrine.Play.Notes.Visuals;

/// <summary>What of a note changes when it is hit or missed: its tile, or its ribbon.</summary>
public interface INoteLook
{
    float Alpha { set; }
    /// <summary>Lit up, as long as it is touched and while it fades.</summary>
    void Flash(bool lightsTile);
    void ShowMissed(Color color);
}
