/** What the user should know of a filter or its circuit. */
export interface Warning {
  texto: string
  grave?: boolean
}
