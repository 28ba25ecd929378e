using System.Xml;
using System.Xml.Linq;

namespace Kestrine.Baker;

/// <summary>Something wrong with the content, written so that editors and build servers link to the place.</summary>
public sealed record Finding(string File, int Line, int Column, string Text, bool IsError = true)
{
    public static Finding At(XObject place, string text, bool isError = true)
    {
        var info = (IXmlLineInfo)place;
        var file = new Uri(place.BaseUri).LocalPath;
        return new(file, info.LineNumber, info.LinePosition, text, isError);
    }

    public override string ToString() => $"{File}({Line},{Column}): {(IsError ? "error" : "warning")} CONTENT: {Text}";
}
