namespace Kestrine.Play.Notes.Visuals;

/// <summary>The part of a note's visual that changes when the note is hit or missed: its tile or its ribbon.</summary>
public interface INoteLook
{
    float Alpha { set; }
    /// <summary>Lights up the note. It stays lit while it is touched and while it fades.</summary>
    void Flash(bool lightsTile);
    void ShowMissed(Color color);
}
