/** What browsers say when a module cannot be fetched. */
const NOT_FETCHED =
  /dynamically imported module|importing a module script failed|failed to fetch|preload css|chunk/i

export const DOWNLOAD_FAILED =
  'No se pudo descargar una parte de Tavelo. Comprueba la conexión y recarga la página.'

/** Whether an error comes from a part of the program that did not arrive, and not from what the user asked for. */
export function isFailedDownload(error: unknown): boolean {
  return error instanceof Error && (error.message === DOWNLOAD_FAILED || NOT_FETCHED.test(error.message))
}
