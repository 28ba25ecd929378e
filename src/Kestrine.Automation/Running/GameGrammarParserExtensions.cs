using System.Text;

namespace Kestrine.Automation.Running;

static class GameGrammarParserExtensions
{
    /// <summary>Returns the node's words, each followed by a blank.</summary>
    public static string GetContextText(this IParseTree node)
    {
        StringBuilder text = new();
        Append(node);
        return text.ToString();

        void Append(IParseTree part)
        {
            if (part.ChildCount == 0) text.Append(part.GetText()).Append(' ');
            for (var i = 0; i < part.ChildCount; i++) Append(part.GetChild(i));
        }
    }
}
