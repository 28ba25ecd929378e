using System.Reflection;

namespace Kestrine.Game.Commands;

public static class ErrorCodeToNameExtractor
{
    /// <summary>Returns the names of the constants with this value, for errors that have no message.</summary>
    public static string FindNameFromCode(int errorCode, params Type[] errorCodeClasses) => string.Join("|", errorCodeClasses
        .SelectMany(codes => codes.GetFields(BindingFlags.Public | BindingFlags.Static))
        .Where(field => field.IsLiteral && field.FieldType == typeof(int) && (int)field.GetRawConstantValue()! == errorCode)
        .Select(field => field.Name));
}
