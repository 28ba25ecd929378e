using System.Reflection;

// Every class called NameBench with a static Run(options) is a benchmark: "dotnet run -c Release --project bench -- name [options]".
var benches = Assembly.GetExecutingAssembly().GetTypes()
    .Where(t => t.Name.EndsWith("Bench", StringComparison.Ordinal) && t.GetMethod("Run", [typeof(string[])]) is not null)
    .ToDictionary(t => t.Name[..^"Bench".Length], StringComparer.OrdinalIgnoreCase);

if (args is [var name, .. var options] && benches.TryGetValue(name, out var bench))
    bench.GetMethod("Run", [typeof(string[])])!.Invoke(null, [options]);
else
    Console.WriteLine("Name a benchmark: " + string.Join(", ", benches.Keys.Order().Select(k => k.ToLowerInvariant())));
