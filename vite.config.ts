import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  // Relative, so that one build runs from a file address, a sub-folder and a unit's root.
  base: './',
  cacheDir: process.env.VITE_CACHE_DIR,
  plugins: [react()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
})
