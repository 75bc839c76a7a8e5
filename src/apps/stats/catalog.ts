/*
 * Lists what the statistics app offers as records for a catalog: one record for the app itself,
 * then one for each row of a table of tools. The rows are written as compact tuples, and the
 * export expands them into named fields, splitting the topic and the aliases on the way. This
 * happens once, when the module is loaded.
 */
import type { CatalogRecord } from '../../shell/catalog/sources.ts'

/**
 * The fields go by position and are all strings, so the compiler does not notice two that have
 * changed places; keep this order in every row. `topic` is a category and a subcategory joined by
 * a slash. `aliases` is one text with a comma and a space between entries. `signature` is what
 * stands beside the name: mostly a formula or some symbols, but also a path through the tabs, as
 * in 'Estadística › Gráficos'.
 */
type Tool = [
  topic: string,
  tab: string,
  name: string,
  signature: string,
  description: string,
  aliases: string,
]

// biome-ignore format: one tool to a line
const TOOLS: Tool[] = [
  ['estadistica/descriptiva', 'Descriptiva', 'Resumen de una lista', 'x̄, s, σ, Q₁, Q₃', 'La pestaña Descriptiva da las medidas de centralización, posición, dispersión y forma, también con frecuencias.', 'media, mediana, moda, varianza, desviación típica, cuartiles, asimetría, curtosis, atípicos'],
  ['estadistica/descriptiva', 'Descriptiva', 'Tabla de frecuencias', 'xᵢ, fᵢ, Fᵢ, hᵢ, Hᵢ', 'En Descriptiva: por valores, o en intervalos con una regla o un ancho de clase.', 'datos agrupados, clases, Sturges, marca de clase'],
  ['estadistica/descriptiva', 'Gráficos', 'Gráficos estadísticos', 'Estadística › Gráficos', 'Histograma, polígono de frecuencias, ojiva, cajas comparadas, barras y dispersión.', 'histograma, caja y bigotes, boxplot, ojiva, diagrama de barras, nube de puntos'],
  ['estadistica/regresion', 'Regresión', 'Regresión con ocho modelos', 'y = a + bx, a·e^(bx), a·x^b…', 'Ajusta y compara modelos, con residuos, bandas de confianza, predicciones y puntos que se arrastran.', 'mínimos cuadrados, ajuste, correlación, R², logística, sinusoidal, AIC'],
  ['estadistica/regresion', 'Inferencia', 'Regresión lineal múltiple', 'ŷ = β₀ + β₁x₁ + … + βₖxₖ', 'En Inferencia: coeficientes, VIF, residuos y selección de variables paso a paso.', 'predictores, multicolinealidad'],
  ['probabilidad/discretas', 'Distrib.', 'Probabilidades discretas', 'P(X = a), P(X ≤ a)', 'La pestaña Distrib. calcula y dibuja probabilidades y cuantiles de las distribuciones discretas.', 'binomial, Poisson, Bernoulli, geométrica, hipergeométrica, multinomial'],
  ['probabilidad/continuas', 'Distrib.', 'Áreas y cuantiles', 'P(a ≤ X ≤ b)', 'La pestaña Distrib. sombrea el área pedida, o busca el valor que deja una probabilidad a su izquierda.', 'normal, Gauss, t de Student, chi cuadrado, F, exponencial, tabla z, normal inversa'],
  ['estadistica/inferencia', 'Inferencia', 'Intervalos de confianza', 'x̄ ± t·s/√n', 'En Inferencia: para medias, proporciones, varianzas y diferencias, y el tamaño de muestra necesario.', 'margen de error, tamaño de muestra, Wilson, bootstrap'],
  ['estadistica/inferencia', 'Inferencia', 'Contrastes de hipótesis', 'H₀, H₁, valor p', 'En Inferencia: pruebas z, t, χ² y F con su región crítica, su conclusión y su potencia.', 'prueba t, test, significación, error tipo I, bondad de ajuste, tabla de contingencia'],
  ['estadistica/inferencia', 'Inferencia', 'Análisis de la varianza', 'F = CM entre / CM dentro', 'En Inferencia: con un factor y las comparaciones de Tukey, o con dos factores.', 'ANOVA, Tukey, interacción'],
  ['estadistica/inferencia', 'Inferencia', 'Pruebas no paramétricas', 'Estadística › Inferencia', 'Pruebas de signos y de rangos, y comprobación de la normalidad con el gráfico Q-Q.', 'Wilcoxon, Mann–Whitney, Kruskal–Wallis, Kolmogorov–Smirnov, Shapiro–Wilk'],
  ['estadistica/inferencia', 'Inferencia', 'Teorema central del límite', 'X̄ ≈ N(μ, σ/√n)', 'En Inferencia: simula medias de muestras de cualquier población y las compara con la normal.', 'TCL, distribución muestral, muestreo'],
  ['estadistica/inferencia', 'Inferencia', 'Incertidumbre de medida', 'u_c² = Σ (∂f/∂xᵢ)²·uᵢ²', 'En Inferencia: incertidumbres de tipo A y B, su propagación en una fórmula y cómo se escribe el resultado.', 'GUM, propagación de errores, Chauvenet, cifras significativas'],
]

/**
 * The app's own record comes first and writes its aliases as an array, unlike the rows of tools.
 * `satisfies` checks the list against `CatalogRecord` without widening its type.
 */
export default [
  {
    kind: 'app',
    description:
      'Listas de datos con estadística descriptiva, gráficos, regresión, distribuciones de probabilidad e inferencia.',
    aliases: ['datos', 'listas', 'probabilidad', 'muestra', 'csv'],
  },
  ...TOOLS.map(([topic, tab, name, signature, description, aliases]): CatalogRecord => {
    // 'estadistica/regresion' gives the category 'estadistica' and the subcategory 'regresion'. A
    // topic without a slash would leave `sub` empty, and a third part would be dropped. The
    // aliases are cut at a comma followed by a space, so 'predictores, multicolinealidad' makes
    // two entries; a comma with no space after it would leave two words in one alias.
    const [category = '', sub = ''] = topic.split('/')
    return {
      kind: 'herramienta',
      tab,
      name,
      category,
      sub,
      signature,
      description,
      aliases: aliases.split(', '),
    }
  }),
] satisfies CatalogRecord[]
