/** A refusal. Its message is the sentence that the user reads. */
export class VectorError extends Error {}

export const messageOf = (error: unknown): string =>
  error instanceof VectorError ? error.message : `Error: ${(error as Error).message}`
