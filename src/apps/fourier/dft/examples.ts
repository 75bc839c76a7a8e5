export const DFT_EXAMPLES: readonly (readonly [
  label: string,
  signal: { expr: string; fs: number; N: number },
])[] = [
  ['Dos tonos (5 y 12 Hz)', { expr: 'sin(2pi*5t) + 0.5sin(2pi*12t)', fs: 64, N: 64 }],
  ['Aliasing: 50 Hz se ven en 14', { expr: 'sin(2pi*50t)', fs: 64, N: 64 }],
  ['Fuga espectral: 10.4 Hz', { expr: 'sin(2pi*10.4t)', fs: 64, N: 64 }],
  ['Onda cuadrada de 4 Hz', { expr: '(-1)^floor(8t)', fs: 256, N: 256 }],
  ['Modulación de amplitud', { expr: '(1 + 0.6cos(2pi*3t))cos(2pi*20t)', fs: 100, N: 100 }],
  ['Oscilación amortiguada', { expr: 'e^(-3t)sin(2pi*15t)', fs: 128, N: 256 }],
]
