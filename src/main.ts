/*
 * Applies the global styles and starts the app, without awaiting it.
 */
import './ui/style.css';
import { ouvrir } from './app';

void ouvrir();
