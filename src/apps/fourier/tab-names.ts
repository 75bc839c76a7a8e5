/** The tabs, in the order of their strip. */
export const TAB_NAMES = { serie: 'Serie de Fourier', dft: 'DFT/FFT' }
