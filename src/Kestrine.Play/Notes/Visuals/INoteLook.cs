namespace Kestrine.Play.Notes.Visuals;

/// <summary>What of a note changes when it is hit or missed: its tile, or its ribbon.</summary>
public interface INoteLook
{
    float Alpha { set; }
    /// <summary>Lights up the note, which stays lit while it is touched and while it fades.</summary>
    void Flash(bool lightsTile);
    void ShowMissed(Color color);
}
