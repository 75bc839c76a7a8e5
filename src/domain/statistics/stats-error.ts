/** A refusal that the user reads as it stands: a Spanish sentence. Any other error is a fault of the program. */
export class StatsError extends Error {
  override name = 'StatsError'
}
