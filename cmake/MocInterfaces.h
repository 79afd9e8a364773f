// For moc alone: the interfaces of Qt that classes here name in Q_INTERFACES.
Q_DECLARE_INTERFACE(QQmlParserStatus, "org.qt-project.Qt.QQmlParserStatus")
