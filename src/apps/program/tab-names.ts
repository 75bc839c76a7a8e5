/** The tabs, in the order of their strip. */
export const TAB_NAMES = { code: 'Código', console: 'Consola', flow: 'Diagrama' }
